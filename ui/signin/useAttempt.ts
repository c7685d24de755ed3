import { useState } from 'react';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';

/** What somebody waits for on a page, one at a time, and whether it runs. */
export function useAttempt() {
  const [isBusy, setBusy] = useState(false);
  /** `run` answers true where the user is in, and so does this: the page stays busy until the main frame takes its place. */
  async function attempt(run: () => Promise<unknown>) {
    if (isBusy) return false;
    alertManager.closeAllAlert(); // what an earlier attempt said
    setBusy(true);
    const answer = await run().catch(error => logger.error('sign-in', error));
    if (answer !== true) setBusy(false);
    return answer === true;
  }
  return { isBusy, attempt };
}
export type Attempt = ReturnType<typeof useAttempt>;

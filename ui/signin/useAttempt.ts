import { useState } from 'react';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';

/** What is wrong with one field of a page. */
export interface Fault {
  field: string;
  message: string;
}

/** What somebody waits for on a page, one at a time, whether it runs, and which field it found a fault with. */
export function useAttempt() {
  const [isBusy, setBusy] = useState(false);
  const [fault, setFault] = useState<Fault>();
  /** Takes away what an earlier attempt, or the page before, has said. */
  const clear = () => {
    alertManager.closeAllAlert();
    setFault(undefined);
  };
  /** `run` answers true where the user is in, and so does this: the page stays busy until the main frame takes its place. */
  async function attempt(run: () => Promise<unknown>) {
    if (isBusy) return false;
    clear();
    setBusy(true);
    const answer = await run().catch(error => logger.error('sign-in', error));
    if (answer !== true) setBusy(false);
    return answer === true;
  }
  return {
    isBusy,
    attempt,
    clear,
    fault,
    /** Marks a field until the next keystroke in it. */
    mark: (field: string, message: string) => setFault({ field, message }),
    unmark: () => setFault(undefined),
  };
}
export type Attempt = ReturnType<typeof useAttempt>;

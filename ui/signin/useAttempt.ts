import { useState } from 'react';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';

/** Runs one attempt to get in at a time; after one that worked the pages stay busy until the main frame takes their place. */
export function useAttempt() {
  const [isBusy, setBusy] = useState(false);
  /** `run` answers whether the user is in, and so does this. */
  async function attempt(run: () => Promise<boolean>) {
    if (isBusy) return false;
    alertManager.closeAllAlert(); // what an earlier attempt said
    setBusy(true);
    const isIn = await run().catch(error => {
      logger.error('sign-in', error);
      return false;
    });
    if (!isIn) setBusy(false);
    return isIn;
  }
  return { isBusy, attempt };
}

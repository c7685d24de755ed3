import { useState } from 'react';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';

/** What is wrong with one field of a page. */
export interface Fault {
  field: string;
  message: string;
}

/**
 * Runs the requests of a page, one at a time. Tells whether one is running and which field the last one found a fault
 * in.
 */
export function useAttempt() {
  const [isBusy, setBusy] = useState(false);
  const [fault, setFault] = useState<Fault>();
  /** Removes the messages of earlier attempts and of the page before. */
  const clear = () => {
    alertManager.closeAllAlert();
    setFault(undefined);
  };
  /**
   * Answers true if `work` did, which means that the user is signed in. The page then stays busy until the main frame
   * replaces it.
   */
  async function run(work: () => Promise<unknown>) {
    if (isBusy) return false;
    clear();
    setBusy(true);
    const answer = await work().catch(error => logger.error('sign-in', error));
    if (answer !== true) setBusy(false);
    return answer === true;
  }
  return {
    isBusy,
    run,
    clear,
    fault,
    /** Marks a field until the next keystroke in it. */
    mark: (field: string, message: string) => setFault({ field, message }),
    unmark: () => setFault(undefined),
  };
}
export type Attempt = ReturnType<typeof useAttempt>;

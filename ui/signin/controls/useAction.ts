import { useState } from 'react';
import { logger } from '../../services/logger';

/** Work behind a button, once at a time, and whether it runs. */
export function useAction<Values extends unknown[]>(work: (...values: Values) => Promise<unknown>) {
  const [isRunning, setRunning] = useState(false);
  const run = async (...values: Values) => {
    if (isRunning) return;
    setRunning(true);
    try {
      await work(...values);
    } catch (error) {
      logger.error('sign-in page', error);
    }
    setRunning(false);
  };
  return [isRunning, run] as const;
}

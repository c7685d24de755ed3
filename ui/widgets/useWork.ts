import { useRef, useState } from 'react';

/**
 * Runs `work`, but not again before its promise has ended, so that a second click or Enter does nothing. If `work`
 * answers no promise, there was nothing to wait for.
 */
export function useWork<Arguments extends unknown[]>(work: (...args: Arguments) => unknown) {
  const [isWorking, setWorking] = useState(false);
  const isBusy = useRef(false);
  const setBusy = (isNowBusy: boolean) => {
    isBusy.current = isNowBusy;
    setWorking(isNowBusy);
  };
  const begin = async (...args: Arguments) => {
    const started = isBusy.current || work(...args);
    if (!(started instanceof Promise)) return;
    setBusy(true);
    await started.finally(() => setBusy(false));
  };
  return [isWorking, begin] as const;
}

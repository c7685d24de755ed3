import { useRef, useState } from 'react';

/**
 * What takes a while begins once: asked for again before its promise has ended, by Enter or by a second click, it goes on
 * as it was. Where `work` answers no promise there was nothing to do.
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

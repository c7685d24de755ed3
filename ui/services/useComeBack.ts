import { useEffect, useEffectEvent } from 'react';
import { desktop } from '../../desktop/page';

/** As long as something `isMissing` here, `run` is called when the network or the link to the servers is back. */
export function useComeBack(isMissing: boolean, run: () => void) {
  const comeBack = useEffectEvent(run);
  useEffect(() => {
    if (!isMissing) return undefined;
    const tryAgain = () => comeBack();
    const end = desktop.on('linkChanged', ({ status }) => status === 'connected' && tryAgain());
    addEventListener('online', tryAgain);
    return () => {
      end();
      removeEventListener('online', tryAgain);
    };
  }, [isMissing]);
}

import { useEffect, useState } from 'react';
import { desktop } from '../../desktop/page';

/**
 * The address of a picture and what to do when it can't be loaded: it is left out until the network or the servers are
 * back.
 */
export function usePicture(address?: string | null) {
  const [failed, setFailed] = useState<string | null>();
  useEffect(() => {
    if (!failed) return undefined;
    const tryAgain = () => setFailed(undefined);
    const end = desktop.on('ws_status', ({ status }) => status === 'connected' && tryAgain());
    addEventListener('online', tryAgain);
    return () => {
      end();
      removeEventListener('online', tryAgain);
    };
  }, [failed]);
  return { src: address && address !== failed ? address : undefined, onError: () => setFailed(address) };
}

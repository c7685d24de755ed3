import { useState } from 'react';
import { useComeBack } from '../services/useComeBack';

/** A picture's address, and what to do when it can't be loaded: then it is left out until the network is back. */
export function usePicture(address?: string | null) {
  const [failed, setFailed] = useState<string | null>();
  useComeBack(Boolean(failed), () => setFailed(undefined));
  return { src: address && address !== failed ? address : undefined, onError: () => setFailed(address) };
}

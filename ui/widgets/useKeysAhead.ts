import { useEffect, useEffectEvent, useState } from 'react';

/**
 * For keys that act on a search's results, and may be pressed before those are there: they wait then, and act in their
 * order. `forget` drops them, since whoever types on means something else.
 */
export function useKeysAhead<Key>(isReady: boolean, act: (key: Key) => void) {
  const [waiting, setWaiting] = useState<readonly Key[]>([]);
  const [next] = waiting;
  const actOnNext = useEffectEvent(() => {
    if (next === undefined) return;
    setWaiting(waiting.slice(1)); // each sees what the one before has changed
    act(next);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each of them
  useEffect(() => {
    if (isReady) actOnNext();
  }, [isReady, waiting]);
  return {
    press(key: Key) {
      if (isReady && !waiting.length) act(key);
      else if (!waiting.includes(key)) setWaiting([...waiting, key]); // who presses it again only wonders
    },
    forget: () => setWaiting([]),
  };
}

import { useEffect, useEffectEvent } from 'react';

/**
 * Keeps the second half of a double click from what its first half has opened: otherwise it would close that again,
 * press whatever lies under the pointer now, or mark a word there. `findOpened` answers what was opened; the clicks that
 * begin in it are its own.
 */
export function useOwnClicks(findOpened: () => Element | null | undefined) {
  const find = useEffectEvent(findOpened);
  useEffect(() => {
    let isOwn = false;
    const hear = (event: MouseEvent) => {
      const isHere = Boolean(find()?.contains(event.target as Node));
      if (event.detail <= 1) isOwn = isHere;
      else if (isHere && !isOwn) {
        event.stopPropagation();
        event.preventDefault();
      }
    };
    const stop = new AbortController();
    for (const half of ['mousedown', 'click'] as const)
      addEventListener(half, hear, { capture: true, signal: stop.signal });
    return () => stop.abort();
  }, []);
}

import { useEffect, useEffectEvent } from 'react';

/**
 * Keeps the second half of a double click from what its first half has opened: otherwise it would close that again, or
 * press whatever lies under the pointer now. `findOpened` answers what was opened; the clicks that begin in it are its
 * own.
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
    addEventListener('click', hear, true);
    return () => removeEventListener('click', hear, true);
  }, []);
}

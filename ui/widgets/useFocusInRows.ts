import { type RefObject, useEffect, useRef } from 'react';

/** Where a key press has put other rows in place of the focused one, the keyboard goes on with them. */
export function useFocusInRows(rows: RefObject<HTMLElement | null>, shown: unknown) {
  const isByKey = useRef(false);
  useEffect(() => {
    const hear = ({ type }: Event) => {
      isByKey.current = type === 'keydown';
    };
    addEventListener('keydown', hear, true);
    addEventListener('pointerdown', hear, true);
    return () => {
      removeEventListener('keydown', hear, true);
      removeEventListener('pointerdown', hear, true);
    };
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that something else is shown
  useEffect(() => {
    const isLost = document.activeElement === document.body || document.activeElement?.matches(':disabled');
    if (!isByKey.current || !isLost) return;
    const next = rows.current?.querySelector<HTMLElement>('.is-marked button') ?? rows.current?.querySelector('button');
    next?.focus();
  }, [shown, rows]);
}

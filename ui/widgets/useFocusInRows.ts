import { type RefObject, useEffect, useRef } from 'react';

/** A long list draws its rows, lets them be seen, and draws them again, before it stands still. */
const UNREST_MS = 500;
/** What one comes to in a row, the most wanted first. */
const CONTROLS = ['button:not(.ant-btn)', 'input'];

/**
 * Where a key press has put other rows in place of the focused one, the keyboard goes on with them: in the marked row
 * where there is one, and at the list itself where it is empty.
 */
export function useFocusInRows(rows: RefObject<HTMLElement | null>, shown: unknown, hasMarked = false) {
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
    const end = performance.now() + UNREST_MS;
    const goOn = () => {
      const isOver = performance.now() > end;
      const isLost = document.activeElement === document.body || document.activeElement?.matches(':disabled');
      if (isByKey.current && isLost) {
        const row = hasMarked ? '.is-marked ' : '';
        const next = CONTROLS.map(control => rows.current?.querySelector<HTMLElement>(row + control)).find(Boolean);
        (next ?? (isOver ? rows.current : undefined))?.focus();
      }
      if (!isOver) frame = requestAnimationFrame(goOn);
    };
    let frame = requestAnimationFrame(goOn);
    return () => cancelAnimationFrame(frame);
  }, [shown, rows]);
}

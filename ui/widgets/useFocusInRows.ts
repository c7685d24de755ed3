import { type RefObject, useEffect } from 'react';
import { isByKey } from './isByKey';

/** How long a list may go on replacing its rows after a change. */
const UNREST_MS = 500;
/** What gets the focus in a row: the first of these that it has. */
const CONTROLS = ['button:not(.ant-btn)', 'input'];

/**
 * When a key press replaces the rows and the focused one with them, the focus moves to the new rows: to the marked one
 * if `hasMarked`, or to the list itself if it is empty.
 */
export function useFocusInRows(rows: RefObject<HTMLElement | null>, shown: unknown, hasMarked = false) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that something else is shown
  useEffect(() => {
    const end = performance.now() + UNREST_MS;
    const goOn = () => {
      const isOver = performance.now() > end;
      const isLost = document.activeElement === document.body || document.activeElement?.matches(':disabled');
      if (isByKey() && isLost) {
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

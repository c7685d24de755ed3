import type { KeyboardEvent } from 'react';
import { isSelectAll } from '../services/utils/keyboard';

const steps: Record<string, (focused: number, count: number) => number> = {
  ArrowDown: (focused, count) => (focused + 1) % count,
  ArrowUp: (focused, count) => (focused < 1 ? count : focused) - 1,
  Home: () => 0,
  End: (_focused, count) => count - 1,
};

/** Moves the focus through the buttons of a menu or a bar, by the arrow keys, Home and End. */
export function walkButtons(event: KeyboardEvent<HTMLElement>) {
  if (isSelectAll(event)) event.preventDefault(); // it would mark the whole window
  const step = steps[event.key];
  if (!step) return;
  event.preventDefault();
  const buttons = [...event.currentTarget.querySelectorAll('button')];
  buttons[step(buttons.indexOf(document.activeElement as HTMLButtonElement), buttons.length)]?.focus();
}

const SCROLLER = '[data-virtuoso-scroller]';

/**
 * Moves the focus to the row above or below, also among tiles in columns. In a row the first of the `controls` that it
 * has gets the focus, or the row itself. A long list draws only the rows around the visible ones: keys that scroll
 * further give the focus to the list, since the focused row goes, and the arrows begin at the visible rows again.
 */
export function walkRows(event: KeyboardEvent<HTMLElement>, rows = 'button', controls: readonly string[] = []) {
  const box = event.currentTarget;
  const list = box.matches(SCROLLER) ? box : box.querySelector<HTMLElement>(SCROLLER);
  if (/^(Page|Home|End)/.test(event.key)) list?.focus({ preventScroll: true });
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  const drawn = [...box.querySelectorAll<HTMLElement>(rows)];
  const from = drawn.find(row => row.contains(document.activeElement));
  if (!step || !(from || document.activeElement === list)) return;
  event.preventDefault();
  const { top = 0, bottom = 0 } = list?.getBoundingClientRect() ?? {};
  const isSeen = (row: HTMLElement) => {
    const place = row.getBoundingClientRect();
    return place.top >= top && place.bottom <= bottom;
  };
  const leftOf = (row: HTMLElement) => row.getBoundingClientRect().left;
  const column = from && drawn.filter(row => leftOf(row) === leftOf(from));
  const next = column ? column[column.indexOf(from) + step] : drawn.filter(isSeen).at(step > 0 ? 0 : -1);
  const control = controls.map(control => next?.querySelector<HTMLElement>(control)).find(Boolean);
  (control ?? next)?.focus();
}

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

/**
 * Moves the focus to the row above or below, also among tiles in columns. Only rows that a long list has drawn are
 * reached. In a row the first of the `controls` that it has gets the focus, or the row itself.
 */
export function walkRows(event: KeyboardEvent<HTMLElement>, rows = 'button', controls: readonly string[] = []) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  const drawn = [...event.currentTarget.querySelectorAll<HTMLElement>(rows)];
  const from = drawn.find(row => row.contains(document.activeElement));
  if (!step || !from) return;
  event.preventDefault();
  const leftOf = (row: HTMLElement) => row.getBoundingClientRect().left;
  const column = drawn.filter(row => leftOf(row) === leftOf(from));
  const next = column[column.indexOf(from) + step];
  const control = controls.map(control => next?.querySelector<HTMLElement>(control)).find(Boolean);
  (control ?? next)?.focus();
}

import type { KeyboardEvent } from 'react';

const steps: Record<string, (focused: number, count: number) => number> = {
  ArrowDown: (focused, count) => (focused + 1) % count,
  ArrowUp: (focused, count) => (focused < 1 ? count : focused) - 1,
  Home: () => 0,
  End: (_focused, count) => count - 1,
};

/** Leads the keyboard through the buttons of a menu or a bar, by the arrows and to its ends. */
export function walkButtons(event: KeyboardEvent<HTMLElement>) {
  const step = steps[event.key];
  if (!step) return;
  event.preventDefault();
  const buttons = [...event.currentTarget.querySelectorAll('button')];
  buttons[step(buttons.indexOf(document.activeElement as HTMLButtonElement), buttons.length)]?.focus();
}

/**
 * Leads the keyboard to the row below or above, of those that a long list has drawn; among tiles too. A row is a button,
 * or holds the `controls` that one goes to, the most wanted first.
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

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

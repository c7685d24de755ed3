import type { MouseEvent } from 'react';

/** Pressing the mouse anywhere but in a field leaves the keyboard where it is. */
export const keepFocus = (event: MouseEvent) => {
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
};

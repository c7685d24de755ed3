import type { MouseEvent } from 'react';

/** Prevents a click from taking the focus, except on a field. */
export const keepFocus = (event: MouseEvent) => {
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
};

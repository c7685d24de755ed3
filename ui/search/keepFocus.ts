import type { InputRef } from 'antd';
import type { MouseEvent } from 'react';

/** Pressing the mouse anywhere but in a field leaves the keyboard where it is. */
export const keepFocus = (event: MouseEvent) => {
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
};

/** For the field of a dialog that opens: as a ref it runs once. */
export const focusAtFirst = (field: InputRef | null) => field?.focus();

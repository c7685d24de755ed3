import type { KeyboardEvent } from 'react';

/**
 * For forms with several passwords: Tab leads from one to the next. The eye between them, which shows the password,
 * comes with Shift and Tab: in the usual order people type the next password into it.
 */
export function skipEyes(event: KeyboardEvent<HTMLElement>) {
  if (event.key !== 'Tab' || event.shiftKey) return;
  const fields = [...event.currentTarget.querySelectorAll<HTMLInputElement>('.ant-input-password input')];
  const next = fields[fields.indexOf(event.target as HTMLInputElement) + 1];
  if (!next || next === fields[0]) return;
  event.preventDefault();
  next.focus();
  next.select();
}

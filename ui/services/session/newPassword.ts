import type { MessageKey } from '../../texts';

const classes = [/[0-9]/, /[a-z]/, /[A-Z]/, /[^0-9a-zA-Z]/];
export const isStrong = (password: string) =>
  password.length >= 8 && password.length <= 16 && classes.filter(kind => kind.test(password)).length >= 3;

/** What is wrong with a new password and its repetition; nothing when they are good. */
export function findPasswordFault(password: string, repetition: string): MessageKey | undefined {
  if (!password.trim()) return 'enterNewPassword';
  if (!repetition.trim()) return 'confirmNewPassword';
  if (password !== repetition) return 'passwordsDiffer';
  return isStrong(password) ? undefined : 'passwordInvalid';
}

const TOLD = [21001, 21002, 21003, 21004, 21005, 21006, 21007, 21008, 21010, 21011, 21012];

/** The passport takes another one, but not this. */
export const isPasswordRefused = (code?: string | number) => [21005, 21010, 21011, 21012].includes(Number(code));

/** What the passport's refusal of a new password means. */
export const passwordRefusalKey = (code?: string | number) =>
  (TOLD.includes(Number(code)) ? `setPasswordFailed${code}` : 'setPasswordFailed') as MessageKey;

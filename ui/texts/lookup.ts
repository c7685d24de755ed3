import type { AppLocale } from '../../shared/records';
import { localeMessageTables, type MessageKey, type Values } from './tables';

/** Puts each value in its place `{name}`; a text that lacks one of them stays as it is, braces and all. */
export function format(text: string, values: Readonly<Record<string, string | number | null | undefined>> = {}) {
  let isComplete = true;
  const filled = text.replace(/\{(\w+)\}/g, (_place, name: string) => {
    const value = values[name];
    if (value === undefined) isComplete = false;
    return String(value ?? '');
  });
  return isComplete ? filled : text;
}

const findText = (locale: AppLocale, key: MessageKey): string | undefined =>
  Object.hasOwn(localeMessageTables[locale], key) ? localeMessageTables[locale][key] : undefined;

/** Gives the key's text with the values in it; a key without a text shows itself. */
export type TextLookup = <Key extends MessageKey>(key: Key, values?: Values<Key>) => string;

const lookupIn =
  (locale: AppLocale): TextLookup =>
  (key, values) =>
    format(findText(locale, key) ?? key, values);

export const textLookups: Readonly<Record<AppLocale, TextLookup>> = {
  'zh-CN': lookupIn('zh-CN'),
  'en-US': lookupIn('en-US'),
};

/** Only exactly "en-US" means English; anything else, nothing included, means Chinese. */
export const localeOf = (id: string | null): AppLocale => (id === 'en-US' ? 'en-US' : 'zh-CN');

/**
 * The language chosen in the settings. It decides outside the screens: toasts by key, notifications, request headers,
 * the date library. The screens follow their window's locale, which begins as the desktop's while nothing is chosen.
 */
export const storedLocale = () => localeOf(localStorage.getItem('lang'));

/** The key's bare text in the stored language. */
export const storedText = (key: MessageKey) => findText(storedLocale(), key);

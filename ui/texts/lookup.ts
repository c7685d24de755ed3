import { desktop } from '../../desktop/page';
import type { AppLocale } from '../../shared/records';
import { localeMessageTables, type MessageKey, type Values } from './tables';

/** Replaces each `{name}` by its value. If a value is missing, the text stays as it is, with all its braces. */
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

/** Answers the key's text with the values filled in. A key without a text is answered itself. */
export type TextLookup = <Key extends MessageKey>(key: Key, values?: Values<Key>) => string;

const lookupIn =
  (locale: AppLocale): TextLookup =>
  (key, values) =>
    format(findText(locale, key) ?? key, values);

export const textLookups: Readonly<Record<AppLocale, TextLookup>> = {
  'zh-CN': lookupIn('zh-CN'),
  'en-US': lookupIn('en-US'),
};

/** Only "en-US" means English; everything else, also a missing value, means Chinese. */
export const localeOf = (id: string | null): AppLocale => (id === 'en-US' ? 'en-US' : 'zh-CN');

/**
 * The language chosen in the settings, or that of the desktop as long as none is chosen. Components use `useLocale`,
 * which draws them again when it changes.
 */
export const storedLocale = () => localeOf(localStorage.getItem('lang') || desktop.facts.locale);

/** The key's bare text in the stored language. */
export const storedText = (key: MessageKey) => findText(storedLocale(), key);

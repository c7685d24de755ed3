export { LocaleContext, LocaleProvider, useLocale, useText } from './locale';
export { format, storedLocale, storedText, type TextLookup, textLookups } from './lookup';
export { ownTexts } from './own';
export { localeMessageTables, type MessageKey } from './tables';

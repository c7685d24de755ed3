import { useLocale } from './locale';
import { format, storedLocale } from './lookup';

type Values = Parameters<typeof format>[1];

/**
 * For texts of a single folder: the message tables have only those that the platform has given. The folder's `texts.ts`
 * has them all:
 * `export const { useOwnText } = ownTexts({ paste: { zh: '粘贴', en: 'Paste' } })`, then `useOwnText()('paste')` in
 * components and `storedOwnText('paste')` elsewhere.
 */
export function ownTexts<Key extends string>(texts: Readonly<Record<Key, { zh: string; en: string }>>) {
  const lookups = {
    'zh-CN': (key: Key, values?: Values) => format(texts[key].zh, values),
    'en-US': (key: Key, values?: Values) => format(texts[key].en, values),
  };
  return {
    useOwnText: () => lookups[useLocale()],
    storedOwnText: (key: Key, values?: Values) => lookups[storedLocale()](key, values),
  };
}

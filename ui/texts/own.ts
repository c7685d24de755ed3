import { useLocale } from './locale';
import { format } from './lookup';

type Values = Parameters<typeof format>[1];

/**
 * For what a room says beside the message tables, whose keys are fixed. It returns the hook:
 * `const useOwnText = ownTexts({ paste: { zh: '粘贴', en: 'Paste' } })`, then `useOwnText()('paste')`.
 */
export function ownTexts<Key extends string>(texts: Readonly<Record<Key, { zh: string; en: string }>>) {
  const lookups = {
    'zh-CN': (key: Key, values?: Values) => format(texts[key].zh, values),
    'en-US': (key: Key, values?: Values) => format(texts[key].en, values),
  };
  return () => lookups[useLocale()];
}

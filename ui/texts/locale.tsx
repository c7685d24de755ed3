import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { desktop } from '../../desktop/page';
import type { AppLocale } from '../../shared/records';
import { localeOf, storedLocale, textLookups } from './lookup';

/** The language of the texts. In windows `LocaleProvider` sets it, on the page of examples the page itself. */
export const LocaleContext = createContext<AppLocale>('zh-CN');

/** Wraps everything that a window shows, and draws it again when the language is changed in the settings. */
export function LocaleProvider({ children }: { children: ReactNode }) {
  const [locale, setLocale] = useState(storedLocale);
  useEffect(() => desktop.on('changeLocale', ({ lang }) => setLocale(localeOf(lang))), []);
  useEffect(() => {
    document.documentElement.lang = locale; // fonts and screen readers depend on it
  }, [locale]);
  return <LocaleContext value={locale}>{children}</LocaleContext>;
}

export const useLocale = () => useContext(LocaleContext);

/** `const text = useText(); text('fileSize', { size })`: the same function until the language changes. */
export const useText = () => textLookups[useLocale()];

import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { desktop } from '../../desktop/page';
import type { AppLocale } from '../../shared/records';
import { localeOf, textLookups } from './lookup';

/** A page of examples sets it by hand; a window leaves it to its `LocaleProvider`. */
export const LocaleContext = createContext<AppLocale>('zh-CN');

/** Stands around everything that a window shows, and redraws it when the settings change the language. */
export function LocaleProvider({ children }: { children: ReactNode }) {
  const [locale, setLocale] = useState(() => localeOf(localStorage.getItem('lang') || desktop.facts.locale));
  useEffect(() => desktop.on('changeLocale', ({ lang }) => setLocale(localeOf(lang))), []);
  useEffect(() => {
    document.documentElement.lang = locale; // fonts and screen readers go by it
  }, [locale]);
  return <LocaleContext value={locale}>{children}</LocaleContext>;
}

export const useLocale = () => useContext(LocaleContext);

/** `const text = useText(); text('file_size', { size })`: the same function until the language changes. */
export const useText = () => textLookups[useLocale()];

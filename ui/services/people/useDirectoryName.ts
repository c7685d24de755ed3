import { useCallback } from 'react';
import { useLocale } from '../../texts';
import { nameIn } from './people';

interface Named {
  name?: string | null;
  name_global?: string | null;
  /** Of somebody in a conversation. */
  display?: string;
}

/** How people and departments are called in the window's language. */
export function useDirectoryName() {
  const locale = useLocale();
  return useCallback((entry?: Named) => nameIn(locale, entry) || entry?.display || '', [locale]);
}

import { useCallback } from 'react';
import { useLocale } from '../texts';

interface Named {
  name?: string | null;
  name_global?: string | null;
  /** Of somebody in a conversation. */
  display?: string;
}

/** How people and departments are called in the window's language. */
export function useDirectoryName() {
  const isEnglish = useLocale() === 'en-US';
  return useCallback(
    (entry?: Named) => (isEnglish && entry?.name_global) || entry?.name || entry?.display || '',
    [isEnglish],
  );
}

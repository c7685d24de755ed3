import { useLocale } from '../texts';

interface Named {
  name: string | null;
  name_global: string | null;
}

/** How people and departments are called in the window's language. */
export function useDirectoryName() {
  const isEnglish = useLocale() === 'en-US';
  return (entry?: Named) => (isEnglish && entry?.name_global) || entry?.name || '';
}

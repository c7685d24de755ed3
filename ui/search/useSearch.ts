import { startTransition, useEffect, useState } from 'react';
import { useAppDispatch } from '../store';
import { type FoundKind, type SearchAllResult, searchAll } from '../store/chat/search';

/** So long after the last key a search begins. */
const PAUSE_MS = 600;

/**
 * Looks for what is typed in all these kinds. What was found before stays until something newer is there, and nothing
 * that an older word has found comes after it. `isAtOnce`: nobody is typing.
 */
export function useSearch(kinds: readonly FoundKind[], first = '') {
  const dispatch = useAppDispatch();
  const [wanted, setWanted] = useState({ typed: first, isAtOnce: true });
  const [found, setFound] = useState<SearchAllResult>();
  const keyword = wanted.typed.trim();
  const asked = kinds.join();

  useEffect(() => {
    const keyword = wanted.typed.trim();
    if (!keyword) return setFound(undefined);
    const wanting = new AbortController();
    // Keys that come while the results are drawn don't wait for them.
    const show = (found: SearchAllResult) => startTransition(() => setFound(found));
    const search = () => dispatch(searchAll(keyword, asked.split(',') as FoundKind[], wanting.signal, show));
    const timer = setTimeout(() => void search(), wanted.isAtOnce ? 0 : PAUSE_MS);
    return () => {
      wanting.abort();
      clearTimeout(timer);
    };
  }, [wanted, asked, dispatch]);

  return {
    typed: wanted.typed,
    found: keyword ? found : undefined,
    search: (typed: string, isAtOnce = false) => setWanted({ typed, isAtOnce }),
  };
}

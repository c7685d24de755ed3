import { startTransition, useEffect, useState } from 'react';
import { useAppDispatch } from '../store';
import { type FoundKind, type SearchAllResult, searchAll } from '../store/chat/search';

/** The search begins this long after the last key. */
const PAUSE_MS = 600;

/**
 * Searches the given kinds for what the user types. The earlier results stay until newer ones come; results of an older
 * keyword are dropped. `isAtOnce` starts without waiting for more keys.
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
    // Drawn with low priority, so that the user can go on typing.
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

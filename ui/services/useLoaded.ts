// biome-ignore-all lint/correctness/useExhaustiveDependencies: what a question depends on is checked where it is asked
import { type DependencyList, useEffect, useReducer, useState } from 'react';
import { logger } from './logger';

type Load<Loaded> = (signal: AbortSignal) => Promise<Loaded> | undefined;

/**
 * What `load` answers, and how far it is. It is called again when `deps` change, and by `retry`. The last answer stays until
 * the next one is there. Where `load` finds nothing to ask for, or fails, there is none: the last one may be about
 * something else. An answer that comes after a newer question is dropped: `signal` says so to `load`, too.
 */
export function useLoading<Loaded>(load: Load<Loaded>, deps: DependencyList) {
  const [loaded, setLoaded] = useState<Loaded>();
  const [state, setState] = useState<'start' | 'success' | 'error'>('start');
  const [attempt, retry] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const wanting = new AbortController();
    const { signal } = wanting;
    const loading = load(signal);
    setState('start');
    if (loading === undefined) setLoaded(undefined);
    loading?.then(
      answer => {
        if (signal.aborted) return;
        setLoaded(() => answer);
        setState('success');
      },
      error => {
        logger.error('something that is shown can’t be loaded:', error);
        if (signal.aborted) return;
        setLoaded(undefined);
        setState('error');
      },
    );
    return () => wanting.abort();
  }, [...deps, attempt]);
  return { loaded, state, retry };
}

/** The answer alone. */
export const useLoaded = <Loaded>(load: Load<Loaded>, deps: DependencyList) => useLoading(load, deps).loaded;

import { type DependencyList, useEffect, useState } from 'react';
import { logger } from './logger';

/**
 * What `load` answers. It is called again when `deps` change; the last answer stays until the next one is there, and one
 * that comes after a newer question is dropped: `signal` says so to `load`, too. Where that finds nothing to ask for, there
 * is no answer any more.
 */
export function useLoaded<Loaded>(load: (signal: AbortSignal) => Promise<Loaded> | undefined, deps: DependencyList) {
  const [loaded, setLoaded] = useState<{ answer: Loaded }>();
  useEffect(() => {
    const wanting = new AbortController();
    const { signal } = wanting;
    const loading = load(signal);
    if (loading === undefined) setLoaded(undefined);
    loading?.then(
      answer => signal.aborted || setLoaded({ answer }),
      error => logger.error('something that is shown can’t be loaded:', error),
    );
    return () => wanting.abort();
    // biome-ignore lint/correctness/useExhaustiveDependencies: they are checked where this hook is used
  }, deps);
  return loaded?.answer;
}

import { useMemo } from 'react';
import { useNamesakes } from '../composer/editor';
import { useDirectoryName } from '../services/people';

type Named = Parameters<ReturnType<typeof useDirectoryName>>[0] & { id: string };

/** By id, for those who share the name that is shown with another one of `people`: what tells them apart. */
export function useNameDetails(people: readonly Named[]) {
  const nameOf = useDirectoryName();
  return useNamesakes(useMemo(() => people.map(one => ({ id: one.id, display: nameOf(one) })), [people, nameOf]));
}

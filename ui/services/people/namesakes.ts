import { useMemo } from 'react';
import type { AppLocale } from '../../../shared/records';
import { useLocale } from '../../texts';
import { useLoaded } from '../useLoaded';
import { findFullPathDepts } from './departments';
import { findPeople, nameIn } from './people';
import { useDirectoryName } from './useDirectoryName';

interface Named {
  id: string;
  /** The name that is shown. */
  display: string;
}

/** The items that have the same key as another one. */
export function alike<Item>(items: readonly Item[], keyOf: (item: Item) => string) {
  const counts = new Map<string, number>();
  for (const item of items) counts.set(keyOf(item), (counts.get(keyOf(item)) ?? 0) + 1);
  return items.filter(item => (counts.get(keyOf(item)) ?? 0) > 1);
}

/** What tells namesakes apart, by their ids: the department, or the account where that is the same as well. */
async function describe(namesakes: readonly Named[], locale: AppLocale) {
  const names = new Map(namesakes.map(({ id, display }) => [id, display]));
  const people = await findPeople(...names.keys());
  const known = await Promise.all(
    people.map(async ({ id, code, org_id }) => {
      const department = (await findFullPathDepts(org_id, false)).at(-1);
      return { id, code, place: nameIn(locale, department) ?? '' };
    }),
  );
  const neighbours = new Set(alike(known, ({ id, place }) => `${names.get(id)}\n${place}`));
  return new Map(known.map(person => [person.id, (neighbours.has(person) && person.code) || person.place]));
}

const NOBODY: ReadonlyMap<string, string> = new Map();
/** Longer lists are searched rather than read, so that their namesakes needn't be told apart. */
const MOST = 2000;

/** What to show beside the names that several of these people share, by the people's ids. */
export function useNamesakes(people: readonly Named[]) {
  const locale = useLocale();
  const details = useLoaded(() => {
    const namesakes = people.length > MOST ? [] : alike(people, ({ display }) => display);
    return namesakes.length ? describe(namesakes, locale) : undefined;
  }, [people, locale]);
  return details ?? NOBODY;
}

/** The same for people as the directory or a group has them. */
export function useNameDetails(
  people: readonly (Parameters<ReturnType<typeof useDirectoryName>>[0] & { id: string })[],
) {
  const nameOf = useDirectoryName();
  return useNamesakes(useMemo(() => people.map(one => ({ id: one.id, display: nameOf(one) })), [people, nameOf]));
}

import { useEffect } from 'react';
import type { AppLocale, ContactRow, ContactWithOrg } from '../../../shared/records';
import { database } from '../database';
import { forEnterprise } from '../here';
import { Live, useLive } from '../live';
import { logger } from '../logger';

/** Everybody who was looked up so far, also people who have left; null for an id that the directory doesn't have. */
const people = new Live<ContactWithOrg | null>();
const held = new Set<string>();
let asked = new Set<string>();
let asking: Promise<void> | undefined;
/** Resolves when the latest query is answered or has failed. */
let answered: Promise<void> | undefined;
forEnterprise(() => {
  asked = new Set();
  asking = answered = undefined;
  held.clear();
  people.clear();
});

function keep(id: string, person: ContactWithOrg | null) {
  held.add(id);
  // Most entries are as they were when the directory has been synchronised: their watchers needn't hear of it.
  if (JSON.stringify(people.get(id)) !== JSON.stringify(person)) people.set(id, person);
}

/**
 * Looks people up, whether the user may see them or not. All ids that are asked for in the same tick go into one query.
 */
export function loadPeople(ids: Iterable<string>): Promise<void> {
  for (const id of ids) asked.add(id);
  asking ??= Promise.resolve().then(async () => {
    const uids = [...asked];
    asked = new Set();
    asking = undefined;
    const found = new Map((await database.query('findContactsByIds', { uids })).map(person => [person.id, person]));
    for (const id of uids) keep(id, found.get(id) ?? null);
  });
  answered = asking.catch(() => {});
  return asking;
}

const isUnknown = (id: string) => people.get(id) === undefined;

const load = (ids: Iterable<string>) => void loadPeople(ids).catch(error => logger.error('loadPeople', error));

/**
 * What is known of somebody at this moment. The first call for an id has them looked up; `watchPeople` tells when that
 * is done.
 */
export function findPerson(id: string): ContactRow | undefined {
  const person = people.get(id);
  if (person === undefined) load([id]);
  return person ?? undefined;
}

/** Those of them who are in the directory now. Waits for a query that is under way, since its answer may be newer. */
export async function findPeople(...ids: string[]): Promise<ContactRow[]> {
  const unknown = ids.filter(isUnknown);
  await (unknown.length ? loadPeople(unknown) : answered);
  return ids.flatMap(id => {
    const person = people.get(id);
    return person && !person.has_left ? person : [];
  });
}

/** What somebody, or a department, is called in a language. */
export const nameIn = (locale: AppLocale, entry?: Partial<Pick<ContactRow, 'name' | 'name_global'>>) =>
  (locale === 'en-US' && entry?.name_global) || entry?.name;

/** Returns the function that ends the watching. */
export function watchPeople(ids: readonly string[], run: () => void) {
  const ends = ids.map(id => people.watch(id, run));
  return () => {
    for (const end of ends) end();
  };
}

/** A person's directory entry, or null where there is none; draws again when it comes or changes. */
export function useEntry(id = '') {
  const person = useLive(people, id);
  useEffect(() => {
    if (id && person === undefined) load([id]);
  }, [id, person]);
  return person;
}
export const usePerson = (id?: string): ContactRow | undefined => useEntry(id) ?? undefined;

/** Looks everybody up once more, since names and pictures may have changed. */
export const refreshPeople = () => held.size && load(held);

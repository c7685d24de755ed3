import type { ContactRow, Department } from '../../../shared/records';
import { database } from '../database';
import { storedOwnText } from '../texts';
import { findFullPathDepts } from './departments';

/** One of a person's places: what they are there, and where that is. */
export interface CardPlace {
  org_title: string;
  fullName: string;
  fullName_en: string;
}

/** Somebody as their visiting card shows them. */
export interface VisitCardUser extends ContactRow {
  /** Their main department, from the company down. */
  depts: Department[];
  newDepts: CardPlace[];
  /** For how long they have been there. */
  duration?: { year: number; day: number };
}

const DAY_MS = 86_400_000;

/** Whole years since a day ("YYYYMMDD"), and the days since its last return. */
export function timeSince(day: string | null, now = new Date()) {
  const [, year, month = 0, date] = (/^(\d{4})(\d\d)(\d\d)/.exec(day ?? '') ?? []).map(Number);
  if (!year) return undefined;
  const dayIn = (year: number) => Date.UTC(year, month - 1, date);
  const today = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
  const lastYear = now.getFullYear() - Number(dayIn(now.getFullYear()) > today);
  const days = Math.floor((today - dayIn(Math.max(lastYear, year))) / DAY_MS);
  return { year: Math.max(0, lastYear - year), day: Math.max(0, days) };
}

async function describePlace(org: string | null, title?: string | null, office?: string | null): Promise<CardPlace> {
  const path = (await findFullPathDepts(org, false)).reverse(); // the department itself first
  const join = (names: (string | null)[]) => [office, ...names].filter(Boolean).join('/');
  return {
    org_title: title || storedOwnText('department'),
    fullName: join(path.map(({ name }) => name)),
    fullName_en: join(path.map(({ name, name_global }) => name_global || name)),
  };
}

/** Undefined for who isn't in the directory, or mayn't be seen by the user. */
export async function describePerson(uid: string): Promise<VisitCardUser | undefined> {
  const person = await database.query('getContactById', { uid, useControl: true });
  if (!person) return undefined;
  const memberships = await database.query('findMultiOrgInfoById', { id: uid, useControl: false });
  const places = memberships
    .sort((a, b) => Number(b.is_main === '1') - Number(a.is_main === '1'))
    .map(({ org_id, office_type, office_name }) => describePlace(org_id, office_type, office_name));
  if (!memberships.some(({ org_id }) => org_id === person.org_id)) places.push(describePlace(person.org_id));
  return {
    ...person,
    depts: await findFullPathDepts(person.org_id, false),
    newDepts: await Promise.all(places),
    duration: timeSince(person.join_time),
  };
}

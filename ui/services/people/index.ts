import type { ContactRow, Message } from '../../../shared/records';
import { useLocale, useText } from '../../texts';
import { database } from '../database';
import { here } from '../here';
import { type Bot, isBot, useBot } from './bots';
import { findFullPathDepts, findKnownFullPathDepts } from './departments';
import { init } from './directory';
import { findPeople, findPerson, nameIn, useEntry, usePerson } from './people';

export { useBot } from './bots';
export { describePerson, type VisitCardUser } from './card';
export { DirectoryError } from './directory';
export { alike, useNameDetails, useNamesakes } from './namesakes';
export { nameIn, usePerson } from './people';
export { usePresence } from './presence';
export { useDepartment } from './useDepartment';
export { useDirectoryName } from './useDirectoryName';

/** Who wrote a message: a person, or a program with a picture of its own. */
export type Sender = Pick<ContactRow, 'id' | 'name'> &
  Partial<Pick<ContactRow, 'name_global'> & Pick<Bot, 'avatarUrl'>>;

/** By their name in the window's language; draws again when the sender is known or changes. */
export function useSender(id = ''): Sender | undefined {
  const bot = useBot(isBot(id) ? id : '');
  const person = usePerson(isBot(id) ? '' : id);
  const name = nameIn(useLocale(), person) ?? null;
  return bot ?? (person && (name === person.name ? person : { ...person, name }));
}

/** What the sender of a message is called, also who has left; empty until the directory has answered. */
export function useSenderName({ user, userName }: Message['from'] = { user: '' }) {
  const text = useText();
  const personId = isBot(user) ? '' : user;
  const isUnknown = useEntry(personId) === null && personId !== '';
  return useSender(user)?.name || userName || (isUnknown ? text('unknownUser') : '');
}

const findContactsByDepartmentId = async (id?: string) =>
  database.query('findContactsByOrgId', { orgId: id || ((await ContactsService.getRootDept())?.id ?? '') });

/** The people and departments of the enterprise. With `useControl` there are only those that the user may see. */
export const ContactsService = {
  init,

  /** At most 100, the nearest colleagues first; undefined when a newer search has overtaken this one. */
  find: (keyword: string) => database.query('findContacts', { keyword }),
  /** What is known at this moment; components take `usePerson`. */
  findById: findPerson,
  loadById: (uid: string, useControl = true) => database.query('getContactById', { uid, useControl }),
  findByIds: findPeople,
  loadByCode: (code: string, useControl = true) => database.query('getContactByCode', { code, useControl }),
  loadByPhone: (phone: string, useControl = true) => database.query('getContactByPhone', { phone, useControl }),

  /** Without an id: of the company itself. */
  findContactsByDepartmentId,
  getRootDept: () => here.call('dbManager.getRootDept'),
  findFullPathDepts,
  findKnownFullPathDepts,
};

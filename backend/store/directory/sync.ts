import { setTimeout } from 'node:timers/promises';
import {
  type AddressBookErrorCode,
  addressBookErrorCode,
  after,
  anything,
  id,
  isRecord,
  type Kind,
  list,
  maybe,
  type OrganizationRow,
  or,
  orNone,
  type Read,
  read,
  record,
} from '../../../shared/records';
import { log } from '../../log';
import { dropUnfinishedLoad, getQueryConf, UNFINISHED } from '../config';
import { type Connection, deleteByIds } from '../connection';
import { findAllDepts, getRootId } from '../departments';
import { nameMentions } from '../messages';
import { initialsOf } from './initials';
import { ask, type DirectoryAccess, RequestFailure } from './server';
import { updateVisibility } from './visibility';

/** Anything but `id` may have a wrong type. */
type ServerRecord = { id: string | number } & Record<string, unknown>;
/** Not copied, since there may be 100,000 of them. */
const serverRecord: Kind<ServerRecord> = said => (isRecord(said) && id(said.id) ? (said as ServerRecord) : undefined);
const records = orNone(list(serverRecord), []);

/** All records if no time was sent; otherwise those that have changed since then. */
const changes = record({
  users: records,
  orgs: records,
  changed: records,
  deleted: orNone(list(id), []),
  lastQueryTime: maybe(id),
  rootID: maybe(id),
});
type Reply = Read<typeof changes>;
const everything = after(changes, reply =>
  reply.users.length || reply.orgs.length || reply.lastQueryTime ? reply : undefined,
);
/** Some servers say nothing where nothing has changed. */
const news = orNone(changes, read(changes, {}));
const unlessEmpty = (said: unknown) => said || undefined;
const memberships = list(
  record({
    norvale_id: id,
    org_id: id,
    entry_time: or(unlessEmpty, 0),
    separation_time: or(unlessEmpty, 0),
    subsidiary_org: or(unlessEmpty, '0'),
    office_type: or(anything, null),
    office_name: or(anything, null),
    is_main: or(anything, null),
  }),
);

/** The outcome of a synchronisation. */
export interface SyncEnd {
  /** Empty when all went well. If storing failed, that code comes before the request's. */
  errors: AddressBookErrorCode[];
  /** The server's time of the synchronisation before this one. */
  since?: string | null;
  /** The HTTP status with which the server refused. */
  status?: number;
  rootID?: string;
  /** All departments, after a successful synchronisation of them. */
  orgs?: OrganizationRow[];
}

const { allFail, allSaveFail, updateFail, updateSaveFail } = addressBookErrorCode;

/** A name that is a number counts as its digits; anything else is none. */
const toName = (name: unknown) => (['string', 'number'].includes(typeof name) ? String(name) : null);

/** The two parts of the directory; `toRow` turns a server's record into a row. */
const parts = {
  contacts: {
    path: '/api/sys/v3.0/contacts/users',
    list: 'users',
    time: 'user_query_time',
    saveErrors: { all: allSaveFail, update: allSaveFail },
    toRow: (user: ServerRecord, isFull: boolean) => ({
      id: user.id,
      name: toName(user.real_name),
      name_global: toName(user.name_global),
      code: user.code,
      pinyin: user.pinyin,
      org_id: user.parent_id || user.org_id,
      mobile: user.mobile,
      email: user.email,
      tel: user.tel,
      office: user.office,
      has_head: user.has_head,
      sort_order: user.sort_order,
      join_time: isFull ? user.join_time : null,
      company_id: user.company_id,
      first_org: user.first_org,
      second_org: user.second_org,
      third_org: user.third_org,
      pinyin_initials: initialsOf(toName(user.real_name)),
    }),
  },
  organization: {
    path: '/api/sys/v3.0/contacts/orgs',
    list: 'orgs',
    time: 'org_query_time',
    saveErrors: { all: allSaveFail, update: updateSaveFail },
    toRow: (org: ServerRecord) => ({
      id: org.id,
      name: toName(org.name),
      name_global: toName(org.name_global),
      org_type: org.org_type,
      pinyin: org.pinyin,
      parent_id: org.parent_id,
      sort_order: org.sort_order,
    }),
  },
} as const;
export type DirectoryPart = keyof typeof parts;

/** Leaves out records that the table refuses, because they come twice or have no id. */
function insertAll(db: Connection, table: string, rows: Record<string, unknown>[]) {
  const columns = Object.keys(rows.at(0) ?? {});
  const insert = `INSERT OR IGNORE INTO ${table} (${columns}) VALUES (${columns.map(() => '?')})`;
  const refused = rows.filter(row => !db.run(insert, Object.values(row)));
  const [first] = refused;
  if (first) log.warn(`${refused.length} records are not in ${table}, the first:`, first.id);
}

/** Remembers the names of these people, or of everybody, before they are deleted. */
const keepNames = (db: Connection, ids?: string[]) =>
  db.run(
    `INSERT OR REPLACE INTO former_contacts SELECT id, name, name_global FROM contacts
     ${ids ? 'WHERE id IN (SELECT value FROM json_each(?))' : ''}`,
    ids ? [ids] : [],
  );

/**
 * When all people are loaded for the first time, so many are stored at once. Other writes get their turn in between.
 */
const PEOPLE_PER_STEP = 5000;

/** Stores a reply. Whether it holds everything or only changes depends on what is stored at this moment. */
async function saveReply(db: Connection, part: DirectoryPart, reply: Reply, userId: string) {
  const { list, time, toRow } = parts[part];
  const stored = getQueryConf(db);
  const isFull = !stored[time];
  const deleted = new Set(reply.deleted);
  const records = isFull ? reply[list] : reply.changed.filter(({ id }) => !deleted.has(String(id)));
  if (!records.length && (isFull || !deleted.size)) return;

  const isInSteps = part === 'contacts' && isFull && !db.get('SELECT 1 FROM contacts');
  const perStep = isInSteps ? PEOPLE_PER_STEP : Number.POSITIVE_INFINITY;
  const update_time = reply.lastQueryTime ?? 0;
  for (let start = 0; !start || start < records.length; start += perStep) {
    await setTimeout(1, undefined, { signal: db.closing.signal });
    const isLast = start + perStep >= records.length;
    db.transaction(() => {
      if (part === 'contacts' && !isInSteps) keepNames(db, isFull ? undefined : [...deleted]);
      if (!isFull) deleteByIds(db, part, [...deleted, ...records.map(({ id }) => String(id))]);
      else if (!isInSteps) db.run(`DELETE FROM ${part}`);
      const rows = records.slice(start, start + perStep).map(record => ({ ...toRow(record, isFull), update_time }));
      insertAll(db, part, rows);
      if (part === 'contacts') db.run('DELETE FROM former_contacts WHERE id IN (SELECT id FROM contacts)');
      // Without a time, the next request will ask for everything.
      db.run(`UPDATE contacts_config SET ${time} = ?`, [isLast ? reply.lastQueryTime || null : UNFINISHED]);
      if (part === 'organization') {
        const root = isFull ? records.find(({ parent_id }) => parent_id === 'root')?.id : stored.root_id;
        db.run('UPDATE contacts_config SET root_id = ?', [reply.rootID || root]);
      }
      updateVisibility(db, userId);
    });
  }
}

/** Replaces all further memberships. If that fails the stored ones stay, and the people are shown all the same. */
async function syncMemberships(db: Connection, access: DirectoryAccess) {
  try {
    const records = await ask(db, access, memberships, 'POST', '/api/sys/v3.0/contacts/userMultiOrgs');
    if (!records.length) return;
    const rows = records.map(({ norvale_id, ...membership }) => ({ id: norvale_id, ...membership }));
    db.transaction(() => {
      db.run('DELETE FROM multi_org_contacts');
      insertAll(db, 'multi_org_contacts', rows);
      updateVisibility(db, access.userId);
    });
  } catch (error) {
    log.warn('further memberships are not up to date', error);
  }
}

/** Synchronises one part of the directory, completely or not at all. */
export async function syncDirectory(db: Connection, part: DirectoryPart, access: DirectoryAccess): Promise<SyncEnd> {
  const { path, time, saveErrors } = parts[part];
  const since = getQueryConf(db)[time];
  const requestError = since ? updateFail : allFail;
  const errors: AddressBookErrorCode[] = [];
  try {
    const [reply] = await Promise.all([
      ask(db, access, since ? news : everything, 'POST', path, since ? { lastQueryTime: since } : {}),
      part === 'contacts' ? syncMemberships(db, access) : undefined,
    ]);
    errors.push(saveErrors[since ? 'update' : 'all']);
    await saveReply(db, part, reply, access.userId);
    if (part === 'contacts') db.transaction(() => nameMentions(db));
    return {
      errors: [],
      since,
      rootID: getRootId(db),
      orgs: part === 'organization' ? findAllDepts(db, false) : undefined,
    };
  } catch (error) {
    if (part === 'contacts') dropUnfinishedLoad(db);
    if (!db.closing.signal.aborted) log.error('the directory is not up to date', error);
    return {
      errors: [...errors, requestError],
      since,
      status: error instanceof RequestFailure ? error.status : undefined,
    };
  }
}

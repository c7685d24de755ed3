import { anything, list, or, record, type SysConfig, sysConfig, sysConfigFields, words } from '../../shared/records';
import { type Connection, parse } from './connection';
import { ask, type DirectoryAccess } from './directory/server';

/** How far the directory is synchronised. The times are the server's, and are sent back unchanged. */
export interface ContactsConfigRow {
  user_query_time: string | null;
  org_query_time: string | null;
  auth_query_time: string | null;
  enable_contact_control: number;
  root_id: string | null;
  /** A `SysConfig` as JSON text. */
  sys_config: string | null;
}

/** Before the first synchronisation it is empty, and its row is created. */
export function getQueryConf(db: Connection): Partial<ContactsConfigRow> {
  const row = db.get<ContactsConfigRow>('SELECT * FROM contacts_config');
  if (!row) db.run("INSERT INTO contacts_config (root_id) VALUES ('root')");
  return row ?? {};
}

/** The value of `user_query_time` while all people are being stored for the first time. */
export const UNFINISHED = '';

/**
 * Deletes people from a first load that was interrupted, because an incomplete directory would be taken for a complete
 * one.
 */
export function dropUnfinishedLoad(db: Connection) {
  db.run('DELETE FROM contacts WHERE (SELECT user_query_time FROM contacts_config) = ?', [UNFINISHED]);
}

/** The enterprise's stored switches; empty before they were fetched. */
export function getSysConfig(db: Connection): SysConfig {
  const row = db.get<{ sys_config: string | null }>('SELECT sys_config FROM contacts_config');
  return sysConfig(parse(row?.sys_config)) ?? {};
}

const entries = list(record({ key: words, value: or(anything, false) }));

/** Fetches and stores the enterprise's switches. An answer without any leaves the stored ones. */
export async function loadSysConfig(db: Connection, access: DirectoryAccess): Promise<SysConfig> {
  const query = Object.keys(sysConfigFields).map(key => `key=${key}`);
  const said = await ask(db, access, entries, 'GET', `/api/sys/v6.0/config/array?${query.join('&')}`);
  const config = sysConfig(Object.fromEntries(said.map(({ key, value }) => [key, value]))) ?? {};
  if (!Object.keys(config).length) return getSysConfig(db);
  getQueryConf(db);
  db.run('UPDATE contacts_config SET sys_config = ?', [config]);
  return config;
}

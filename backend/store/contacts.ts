import type { ContactRow } from '../../shared/records';
import { type Connection, inSlices } from './connection';

/** Only what the directory's rules let the user see. */
const VISIBLE = 'AND visible = 1';

export const getContactById = (db: Connection, id: string, useControl = true) =>
  db.get<ContactRow>(`SELECT * FROM contacts WHERE id = ? ${useControl ? VISIBLE : ''}`, [id]);

/** Visible or not; those that aren't stored are left out. */
export const findContactsByIds = (db: Connection, ids: readonly string[]) =>
  inSlices(ids, (slice, marks) => db.all<ContactRow>(`SELECT * FROM contacts WHERE id IN (${marks})`, slice));

export function increaseContactClickCount(db: Connection, id: string) {
  db.run('UPDATE contacts SET click_count = click_count + 1, last_click_timestamp = ? WHERE id = ?', [Date.now(), id]);
}

import { id, list, maybe, number, orNone, type Read, record } from '../../../shared/records';
import { getQueryConf, getSysConfig } from '../config';
import type { Connection } from '../connection';
import { ask, type DirectoryAccess } from './server';

/** The server's rule for whom the user may see. */
const authority = record({
  /** 0: nobody, 1: everybody, 3: the own department. */
  mainRule: number,
  /** 2: only the departments of `orgsList` are exceptions to the rule. With any other value all departments are. */
  objectType: number,
  orgsList: orNone(list(id), []),
  lastQueryTime: maybe(id),
});
export type Authority = Partial<Read<typeof authority>>;

export const everybody: Authority = { mainRule: 1, objectType: 2 };

export function saveAuthority(db: Connection, { mainRule, objectType, orgsList, lastQueryTime }: Authority) {
  db.run('DELETE FROM contacts_authority');
  for (const id of orgsList?.length ? orgsList : [''])
    db.run('INSERT INTO contacts_authority (main_rule, object_type, org_id) VALUES (?, ?, ?)', [
      mainRule,
      objectType,
      id,
    ]);
  db.run('UPDATE contacts_config SET auth_query_time = ?', [lastQueryTime ?? '']);
}

/**
 * For each main rule, whether the listed departments are visible and whether all others are. With any other rule none
 * is.
 */
const MAIN_RULES: Record<number, { listed: boolean; others: boolean } | undefined> = {
  0: { listed: true, others: false },
  1: { listed: false, others: true },
  3: { listed: true, others: false },
};

/** Without a stored rule nobody is visible. */
function readRule(db: Connection, userId: string) {
  const rows = db.all<{ main_rule: number; object_type: number; org_id: string }>('SELECT * FROM contacts_authority');
  const { main_rule, object_type } = rows.at(0) ?? { main_rule: 0, object_type: 2 };
  const { listed, others } = MAIN_RULES[main_rule] ?? { listed: false, others: false };
  const ids = rows.map(row => row.org_id).filter(id => id);
  if (main_rule === 3) {
    const own = db.get<{ org_id: string | null }>('SELECT org_id FROM contacts WHERE id = ?', [userId]);
    if (own?.org_id) ids.push(own.org_id);
  }
  return { ids, listed, others: object_type === 2 ? others : listed };
}

/**
 * Updates `visible` in all rows by the rule. People are visible if any of their departments is. Rows that stay the same
 * aren't written.
 */
export function updateVisibility(db: Connection, userId: string) {
  const { ids, listed, others } = readRule(db, userId);
  const isShown = (orgId: string) => `iif(ifnull(${orgId}, '') IN (SELECT value FROM json_each(?)), ?, ?)`;
  for (const [table, rule] of [
    ['organization', isShown('id')],
    ['multi_org_contacts', isShown('org_id')],
    ['contacts', `(${isShown('org_id')} OR id IN (SELECT id FROM multi_org_contacts WHERE visible = 1))`],
  ])
    db.run(`UPDATE ${table} SET visible = NOT ifnull(visible, 0) WHERE ifnull(visible, 0) <> ${rule}`, [
      ids,
      listed,
      others,
    ]);
}

/** Fetches and applies the rule, if the enterprise uses it; otherwise everybody is visible. Answers true. */
export async function loadAuthority(db: Connection, access: DirectoryAccess) {
  const lastQueryTime = getQueryConf(db).auth_query_time || undefined;
  const rule = getSysConfig(db).EnableContactControlConfig
    ? await ask(db, access, authority, 'POST', '/api/sys/v3.0/contacts/userRulesOrgs', { lastQueryTime })
    : everybody;
  db.transaction(() => {
    saveAuthority(db, rule);
    updateVisibility(db, access.userId);
  });
  return true;
}

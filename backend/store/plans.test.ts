import { expect, test } from 'vitest';
import { findNotGroupChannel } from './channelSearches';
import { Connection } from './connection';
import * as contacts from './contacts';
import { findDeptsByParentId } from './departments';
import * as messages from './messageQueries';
import { upgradeSchema } from './schema';
import { newTemporaryFile } from './temporary.fixture';

/** The tables that were read completely because no index was used. */
const scanned = new Set<string>();
class WatchedConnection extends Connection {
  override all<Row>(sql: string, values: readonly unknown[] = []) {
    for (const { detail } of super.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, values)) {
      const [, table] = /^SCAN (\w+)/.exec(detail) ?? [];
      if (table) scanned.add(table);
    }
    return super.all<Row>(sql, values);
  }
  override get<Row>(sql: string, values: readonly unknown[] = []) {
    return this.all<Row>(sql, values)[0];
  }
}

const db = new WatchedConnection(newTemporaryFile(), 'test');
upgradeSchema(db);
/** Tables with a hundred thousand rows and more, under their names in the queries. */
const LARGE = ['contacts', 'people', 'person', 'message', 'organization', 'multi_org_contacts'];

test.each<[string, () => unknown]>([
  ['a conversation', () => [messages.findChannelMsgs(db, 'c'), messages.findNextChannelMsgs(db, 'c', 'm')]],
  ['what is below the reader', () => messages.countMsgsFrom(db, 'me', 'c', 'm')],
  ['what is on its way', () => messages.findMsgsOnTheirWay(db)],
  ['the newest messages', () => [messages.getLatestChannelMessages(db, ['c']), messages.getLatestMsg(db)]],
  [
    'the surroundings of a message',
    () => [messages.findContextMsgs(db, 'c', 'm'), messages.findMoreContextMsgs(db, 'c', 'm')],
  ],
  ['a keyword in one conversation', () => messages.findMsgsByChannelAndKeyword(db, '预算', 'c')],
  ['a keyword in all conversations', () => messages.findChannelMsgCountByKeyword(db, '预算')],
  ['a keyword in all files', () => messages.findAllChannelMsgsWithKeywordAndType(db, '预', 'file/regular-file')],
  ['a department', () => [contacts.findContactsByOrgId(db, 'o'), findDeptsByParentId(db, 'o')]],
  ['everybody below a department', () => contacts.findAllContactsByOrgIds(db, ['o'])],
  ['the memberships of a person', () => contacts.findMultiOrgInfoById(db, 'p')],
  ['people by their ids', () => contacts.findContactsByIds(db, ['p'])],
  ['the other one of a direct conversation', () => findNotGroupChannel(db, '王', 'p')],
])('%s: no large table is read whole', (_, query) => {
  scanned.clear();
  query();
  expect(LARGE.filter(table => scanned.has(table))).toEqual([]);
});

import { expect, test } from 'vitest';
import { getQueryConf, getSysConfig, UNFINISHED } from './config';
import { Connection } from './connection';
import { tables, upgradeSchema } from './schema';
import { newTemporaryFile, openTemporary } from './temporary.fixture';

const columnsOf = (db: Connection, table: string) =>
  db.all<{ name: string }>('SELECT name FROM pragma_table_info(?)', [table]).map(({ name }) => name);
const indexesOf = (db: Connection) =>
  db.all<{ name: string }>("SELECT name FROM sqlite_schema WHERE name LIKE 'idx%' ORDER BY name").map(row => row.name);

test('a new file has every table; its next start adds the one column that new files lack', () => {
  const db = openTemporary();
  const schema = () => Object.fromEntries(Object.keys(tables).map(table => [table, columnsOf(db, table)]));
  const first = schema();
  expect(Object.values(first)).not.toContainEqual([]);
  expect(first.message).toEqual(Object.keys(tables.message.columns));
  expect(indexesOf(db)).toEqual([
    'idx_channel_administrators_channel_id',
    'idx_channel_creation_date',
    'idx_channel_member_channel_id',
    'idx_contacts',
    'idx_contacts_org_id',
    'idx_message_nameless_mention',
    'idx_message_on_its_way',
    'idx_message_read_status_ext_channel_id',
    'idx_multi_org_contacts_id',
    'idx_multi_org_contacts_org_id',
    'idx_organization_parent_id',
  ]);

  upgradeSchema(db);
  expect(schema()).toEqual({ ...first, organization: [...first.organization, 'code'] });
});

test('the row of the directory is made when it is first asked for', () => {
  const db = openTemporary();
  expect(getSysConfig(db)).toEqual({});
  expect(getQueryConf(db)).toEqual({});
  expect(getQueryConf(db)).toMatchObject({ root_id: 'root', user_query_time: null, enable_contact_control: 0 });
});

test('a file of an early version is added to in place and keeps its rows', () => {
  const db = new Connection(newTemporaryFile(), 'test');
  for (const step of [
    `CREATE TABLE contacts (id TEXT PRIMARY KEY NOT NULL, name TEXT, pinyin TEXT, name_global TEXT, mobile TEXT,
       email TEXT, org_id TEXT, sort_order INTEGER, update_time TEXT)`,
    "INSERT INTO contacts (id, name) VALUES ('1', '李雷')",
    'CREATE TABLE channel_member (channel_id TEXT, member TEXT, remark TEXT)',
    "INSERT INTO channel_member VALUES ('c', '1', 'kept')",
  ])
    db.run(step);

  upgradeSchema(db);
  expect(db.all('SELECT id, name, click_count, pinyin_initials FROM contacts')).toEqual([
    { id: '1', name: '李雷', click_count: 0, pinyin_initials: null },
  ]);
  expect(db.all('SELECT * FROM channel_member')).toEqual([{ channel_id: 'c', member: '1', remark: 'kept' }]);
  expect(indexesOf(db)).toEqual(
    expect.arrayContaining(['idx_channel_member_channel_id', 'idx_contacts', 'idx_contacts_pinyini']),
  );
  upgradeSchema(db);
});

test('what a first load of the directory left that was cut off is gone at the next start', () => {
  const db = openTemporary();
  for (const [time, count] of [
    [UNFINISHED, 0],
    [null, 1],
    ['1700000000000', 1],
  ]) {
    db.run('INSERT INTO contacts (id) VALUES (?)', ['1']);
    db.run('DELETE FROM contacts_config');
    db.run('INSERT INTO contacts_config (user_query_time) VALUES (?)', [time]);
    upgradeSchema(db);
    expect(db.run('DELETE FROM contacts'), String(time)).toBe(count);
  }
});

import { expect, test } from 'vitest';
import { openTemporary } from '../temporary.fixture';
import { type Authority, everybody, saveAuthority, updateVisibility } from './visibility';

const db = openTemporary();
for (const step of [
  "INSERT INTO organization (id, parent_id) VALUES ('A', 'root'), ('B', 'root'), ('C', 'B'), ('D', 'C')",
  "INSERT INTO contacts (id, org_id) VALUES ('Li', 'A'), ('Wang', 'B'), ('Zhou', 'C'), ('me', 'C')",
  "INSERT INTO multi_org_contacts (id, org_id) VALUES ('Wang', 'A')",
])
  db.run(step);

const visible = (table: string, what = 'id') =>
  db
    .all<{ id: string }>(`SELECT ${what} AS id FROM ${table} WHERE visible = 1 ORDER BY id`)
    .map(({ id }) => id)
    .join(' ');
/** Departments, people and further memberships. */
function look(userId = 'me') {
  updateVisibility(db, userId);
  return [visible('organization'), visible('contacts'), visible('multi_org_contacts', "id || ' in ' || org_id")];
}

const everything = ['A B C D', 'Li Wang Zhou me', 'Wang in A'];
const nothing = ['', '', ''];
const cases: [string, Authority, string[]][] = [
  ['everybody', everybody, everything],
  ['nobody', { mainRule: 0, objectType: 2 }, nothing],
  ['nobody but A', { mainRule: 0, objectType: 2, orgsList: ['A'] }, ['A', 'Li Wang', 'Wang in A']],
  ['nobody but B and D', { mainRule: 0, objectType: 2, orgsList: ['B', 'D'] }, ['B D', 'Wang', '']],
  ['everybody but A', { mainRule: 1, objectType: 2, orgsList: ['A'] }, ['B C D', 'Wang Zhou me', '']],
  ['everybody but B', { mainRule: 1, objectType: 2, orgsList: ['B'] }, ['A C D', 'Li Wang Zhou me', 'Wang in A']],
  ['a hidden branch', { mainRule: 1, objectType: 2, orgsList: ['B', 'C', 'D'] }, ['A', 'Li Wang', 'Wang in A']],
  ['the own department', { mainRule: 3, objectType: 2 }, ['C', 'Zhou me', '']],
  [
    'the own department and A',
    { mainRule: 3, objectType: 2, orgsList: ['A'] },
    ['A C', 'Li Wang Zhou me', 'Wang in A'],
  ],
  ['nobody, except all', { mainRule: 0, objectType: 1 }, everything],
  ['everybody, except all', { mainRule: 1, objectType: 1, orgsList: ['A'] }, nothing],
  ['an unknown rule', { mainRule: 7, objectType: 2, orgsList: ['A'] }, nothing],
];

test('nobody can be seen without a rule', () => expect(look()).toEqual(nothing));

test.each(cases)('the rule shows %s, whatever was visible before', (_, authority, expected) => {
  for (const before of [{ mainRule: 0, objectType: 2 }, everybody]) {
    saveAuthority(db, before);
    look();
    saveAuthority(db, authority);
    expect(look()).toEqual(expected);
  }
});

test('who is not in the directory has no department of their own', () => {
  saveAuthority(db, { mainRule: 3, objectType: 2, orgsList: ['D'] });
  expect(look('stranger')).toEqual(['D', '', '']);
});

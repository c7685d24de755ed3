/*
 * Exercises the people directory through its public functions and hooks, with a page in memory in
 * place of the desktop. Database queries are answered from `answers` by method name, and what the
 * code sends is collected in `memoryPage.sent`, which many expectations count. The modules keep
 * state between calls, so each test begins with a fresh arrival.
 */
import 'fake-indexeddb/auto';
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ContactRow, OrganizationRow } from '../../../shared/records';
import { arrive } from '../here';
import { setSession, updateInitContactsDBLastTime } from '../session';
import { ContactsService, describePerson, usePerson, usePresence } from '.';
import { timeSince } from './card';

let answers: Record<string, unknown>;
const asked = (name: string) => memoryPage.sent.filter(sent => sent.name === name);
const methods = () => asked('dbQuery').map(({ data }) => (data as { method: string }).method);
beforeEach(() => {
  // Arriving drops the department trees and directory states of the test before. The log is
  // emptied last, so that nothing sent during this preparation is counted.
  arrive();
  setSession({ profile: { id: 7 } });
  memoryPage.answer('dbQuery', query => {
    const { method, data } = query as { method: string; data: never };
    const answer = answers[method];
    // A function computes its answer from the query's data; anything else is the answer itself.
    return typeof answer === 'function' ? answer(data) : answer;
  });
  memoryPage.sent.length = 0;
});
afterEach(() => void vi.useRealTimers());

const person = (id: string, name: string, more?: Partial<ContactRow>) => ({ id, name, ...more }) as ContactRow;

test('rows that show people ask once for all of them, and hear when the directory has changed', async () => {
  let li = 'Li';
  answers = { findContactsByIds: () => [person('1', li), person('2', 'Wu')] };
  const rows = ['1', '2', '3'].map(id => renderHook(() => usePerson(id)?.name).result);
  // Lets the shared query and the redraws after it finish before the rows are read.
  await act(async () => {});
  expect(rows.map(({ current }) => current)).toEqual(['Li', 'Wu', undefined]);
  expect(asked('dbQuery')).toMatchObject([{ data: { data: { uids: ['1', '2', '3'] } } }]);
  li = 'Li Na';
  // The event makes the known people stale: both the new lookup and the row already on screen must
  // get the new name.
  const found = await act(async () => {
    memoryPage.emit('contactsInit', { contacts_status: 'initSuccess' });
    return ContactsService.findByIds('1');
  });
  expect([found[0]?.name, rows[0]?.current]).toEqual(['Li Na', 'Li Na']);
});

/**
 * Sends the two events that a waiting `init` needs, one for each part. Only the contacts can carry
 * an error code here.
 */
const reports = (contacts: string, organization: string) => {
  memoryPage.emit('contactsInit', {
    contacts_status: contacts,
    errorCode: contacts === 'initError' ? 'address_book_request_all_fail' : undefined,
  });
  memoryPage.emit('organizationInit', { organization_status: organization, rootID: 'r' });
};
const CHECKS = ['checkContactsDbStatus', 'checkOrganizationDbStatus'];

// The columns are the states reported beforehand, the hours that pass, and the messages `init`
// must send. The limit is two hours, so one hour only checks and three fetch anew. A time that
// lies in the future counts as old too.
test.each([
  ['at first', [], 0, CHECKS],
  ['soon again', ['initSuccess', 'initSuccess'], 1, CHECKS],
  ['after a failure', ['initError', 'initSuccess'], 1, ['initContactsDb', 'checkOrganizationDbStatus']],
  ['after three hours', ['initSuccess', 'initSuccess'], 3, ['updateDirectory']],
  ['after the clock was put back', ['initSuccess', 'initSuccess'], -3, ['updateDirectory']],
])('the directory is asked for %s', async (_, [contacts, organization], hours, names) => {
  answers = {};
  // Only the date is faked; promises and real timers go on running.
  vi.useFakeTimers({ toFake: ['Date'] });
  updateInitContactsDBLastTime();
  if (contacts && organization) reports(contacts, organization);
  vi.setSystemTime(Date.now() + hours * 3600 * 1000);
  memoryPage.answer('updateDirectory', () => ({
    contactsStatus: 'initSuccess',
    organizationStatus: 'initSuccess',
  }));
  const ready = ContactsService.init();
  // Read before anything is awaited: `init` sends its messages synchronously.
  expect(memoryPage.sent.map(({ name }) => name)).toEqual(names);
  reports('initSuccess', 'initSuccess');
  await ready;
});

test('a directory that could not be fetched says why', async () => {
  const ready = ContactsService.init();
  // Both parts must report, because `init` waits for the two together before it looks for a
  // failure.
  reports('initError', 'initSuccess');
  await expect(ready).rejects.toMatchObject({ errorCode: 'address_book_request_all_fail' });
});

/**
 * Columns: id, parent, `org_type`, visible. Type 9 ends a path at the company, below `top`;
 * `hidden` breaks the chain for the user, and `ring` is its own parent.
 */
const depts = [
  ['top', '', 1, 1],
  ['company', 'top', 9, 1],
  ['hidden', 'company', 1, 0],
  ['team', 'hidden', 1, 1],
  ['ring', 'ring', 1, 1],
].map(([id, parent_id, org_type, visible]) => ({ id, name: id, parent_id, org_type, visible })) as OrganizationRow[];

// For `team` without control the walk goes up through `hidden` and stops at `company`. With
// control `hidden` isn't in the tree, so it ends at `team` itself. The last column walks the full
// tree to `top` and then leaves out `hidden`.
test.each([
  ['team', false, 'company hidden team', 'top company team'],
  ['team', true, 'team', 'top company team'],
  ['ring', true, 'ring', 'ring'],
  ['nowhere', true, '', ''],
])('the way to %s, with control %s', async (id, useControl, path, visible) => {
  answers = {
    findAllDepts: ({ useControl }: { useControl: boolean }) => depts.filter(dept => !useControl || dept.visible),
  };
  const names = (path: { name: string | null }[]) => path.map(({ name }) => name).join(' ');
  expect(names(await ContactsService.findFullPathDepts(id, useControl))).toBe(path);
  expect(names(await ContactsService.findKnownFullPathDepts(id))).toBe(visible);
  await ContactsService.findFullPathDepts(id, useControl);
  // Three lookups, but one query for each of the two trees: the repeated one uses the tree already
  // read.
  expect(methods()).toHaveLength(2);
});

test('departments that could not be read are read again', async () => {
  answers = { findAllDepts: { errCode: -1, error: 'disk I/O error' } };
  await expect(ContactsService.findFullPathDepts('team')).rejects.toThrow('disk I/O error');
  answers = { findAllDepts: depts };
  expect(await ContactsService.findFullPathDepts('team')).toHaveLength(3);
});

// The main membership moves to the front although it is stored second. The person's own
// department, `hidden`, is in no membership and is added at the end. Places without an office type
// get the general word for a department as title.
test("a visiting card lists the person's places, the main one first and each from the bottom up", async () => {
  const places = [
    { org_id: 'team', is_main: '0', office_type: 'Guest', office_name: 'Lab' },
    { org_id: 'company', is_main: '1' },
  ];
  answers = {
    getContactById: person('1', 'Li', { org_id: 'hidden' }),
    findMultiOrgInfoById: places,
    findAllDepts: depts,
  };
  expect((await describePerson('1'))?.newDepts).toMatchObject([
    { org_title: '部门', fullName: 'company' },
    { org_title: 'Guest', fullName: 'Lab/team/hidden/company' },
    { org_title: '部门', fullName: 'hidden/company' },
  ]);
  answers = {};
  expect(await describePerson('1')).toBeUndefined();
});

// On 10 March 2028 the day of 15 March hasn't returned yet, so the count starts at 15 March 2027:
// three years, and 366 days less 5, as 29 February lies between.
test.each([
  ['20240315', '2028-03-10', { year: 3, day: 361 }],
  ['20240315', '2028-03-15', { year: 4, day: 0 }],
  ['20280301', '2028-03-10', { year: 0, day: 9 }],
  ['', '2028-03-10', undefined],
])('from %s to %s', (joined, now, duration) => {
  // Noon without a zone is local time, and `timeSince` reads local date parts, so the result is
  // the same in every time zone.
  expect(timeSince(joined, new Date(`${now}T12:00`))).toEqual(duration);
});

test('whoever is shown is asked about once, fifty at a time, and has the last word of each kind of device', async () => {
  const clusters = [{ service_name: 'com.norvale.ravo.chat', base_url: 'http://chat.test' }];
  const token = { access_token: 'Bearer 1', refresh_token: '', creationDate: 0, expiresIn: 0 };
  setSession({ token, profile: { id: 7, enterprise: { id: 1, name: '', clusters } } });
  const device = (deviceType: string, onLineStatus: number) => ({ deviceType, onLineStatus });
  memoryPage.answer('httpRequest', request => {
    const ids = new URL((request as { url: string }).url).searchParams.getAll('users');
    // The PC is reported twice and its later 1 wins; the 5 of the mobile comes out as -1.
    const body = ids.map(userId => ({ userId, deviceStatus: [device('PC', 0), device('PC', 1), device('MOBILE', 5)] }));
    return { status: 200, headers: {}, body: JSON.stringify(body) };
  });
  const shown = Array.from({ length: 120 }, (_, id) => renderHook(() => usePresence(`${id}`)).result);
  // A second viewer of somebody already shown must not add an id to the requests.
  renderHook(() => usePresence('5'));
  await act(() => new Promise(resolve => setTimeout(resolve, 50)));
  const asked = memoryPage.sent.filter(({ name }) => name === 'httpRequest');
  // Splitting at `users=` gives one piece more than there are ids: 120 people make requests of 50,
  // 50 and 20.
  expect(asked.map(({ data }) => (data as { url: string }).url.split('users=').length - 1)).toEqual([50, 50, 20]);
  expect(shown.at(-1)?.current).toEqual({ pcDeviceStatus: 1, mobileDeviceStatus: -1 });
});

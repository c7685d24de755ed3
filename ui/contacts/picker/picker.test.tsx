/*
 * Tests the people pickers from the outside: a small directory in `tree` answers the database
 * queries in memory, and the tests press keys and click what they find by role and name.
 * `beforeEach` connects the `queries` table to the page's fixture, `open` renders a dialog and
 * waits for its first rows, and the tests then read what the dialog hands to `close`. The table
 * and `RootStore` are shared by the tests, so one that swaps a query has to put it back.
 */
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';

import { openDialog, openDialogs } from '../../services/dialogs';
import { arrive } from '../../services/here';
import { setSession } from '../../services/session';
import { RootStore } from '../../store';
import { Surroundings } from '../../widgets/Surroundings';
import { ChoosePeopleModal } from './ContactsSelectModal';
import { keyOf, toRows } from './choices';
import { SelectSingleUserModal } from './SelectSingleUserModal';

const team = ['P1', 'P2', 'P3', 'P4', 'P5', 'P6', 'P7', 'P8'];
/** For each department, the one above it and its people. Two people have the same name. */
const tree: Record<string, [above: string, ...people: string[]]> = {
  Company: ['', 'Ann'],
  Sales: ['Company', 'Ben', 'Cat'],
  Tests: ['Company', 'Dan', 'Eve', 'Eve '],
  Team: ['Sales', ...team],
};
const dept = (id: string) => ({ id, name: id, parent_id: tree[id]?.[0], org_type: id === 'Company' ? 0 : 1 });
/**
 * The id keeps what the name loses: 'Eve' and 'Eve ' are both called Eve, but their codes are Eve3
 * and Eve4, since the length is that of the untrimmed id. `slice(1)` skips the parent, which would
 * otherwise count as one of the people.
 */
const person = (id: string) => ({
  ...{ id, name: id.trim(), code: `${id.trim()}${id.length}`, office: 'Tester' },
  org_id: Object.keys(tree).find(dept => tree[dept]?.slice(1).includes(id)),
});
const everybody = Object.values(tree).flatMap(([, ...people]) => people);

const queries: Record<string, (data: Record<string, never>) => unknown> = {
  getContactById: ({ uid }) => person(uid),
  findAllDepts: () => Object.keys(tree).map(dept),
  // Direct children only: Company gives Sales and Tests, and Team appears once Sales is opened.
  findDeptsByParentId: ({ parentId }) =>
    Object.keys(tree)
      .map(dept)
      .filter(({ parent_id }) => parent_id === parentId),
  findContactsByOrgId: ({ orgId }) => tree[orgId]?.slice(1).map(person),
  findContactsByIds: ({ uids }) => everybody.filter(id => (uids as string[]).includes(id)).map(person),
  // Takes just the people listed under the given ids: Sales alone gives Ben and Cat, and nobody of
  // Team below it.
  findAllContactsByOrgIds: ({ orgIds }) => (orgIds as string[]).flatMap(id => tree[id]?.slice(1).map(person)),
  findContacts: ({ keyword }) => everybody.filter(id => id.includes(keyword)).map(person),
};

beforeEach(() => {
  // Ann is the user, so that she can later be refused as the only member of her own new channel.
  setSession({ profile: { id: 'Ann' } as never });
  arrive();
  memoryPage.answer('dbManager.getRootDept', () => dept('Company'));
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as { method: string; data: never };
    // Looked up at each request, so a query replaced during a test counts from the next request
    // on.
    return queries[method]?.(data);
  });
});
afterEach(() => {
  vi.useRealTimers();
  cleanup();
});

async function open(Modal: typeof ChoosePeopleModal, input: object) {
  const close = vi.fn();
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <Modal input={input as never} close={close} />
      </Surroundings>
    </Provider>,
  );
  // There are no rows to act on before the first department is loaded; Ann stands directly in
  // Company, the one that is opened first.
  await screen.findByText('Ann', { selector: 'span' });
  return close;
}
const press = (key: string, more?: object) => fireEvent.keyDown(screen.getByRole('textbox'), { key, ...more });
const box = (name: string | RegExp) => screen.getByRole<HTMLInputElement>('checkbox', { name });
const goTo = async (name: string) => {
  await act(async () => fireEvent.click(screen.getByRole('button', { name })));
};
const idsOf = (close: ReturnType<typeof vi.fn>) => close.mock.calls[0]?.[0]?.map(({ id }: { id: string }) => id);

test('by keys alone people and departments are chosen; whoever is there already isn’t', async () => {
  const close = await open(ChoosePeopleModal, { title: 'Tour', fixed: ['Ann'] });
  // With nobody chosen this must do nothing; the single call of `close` counted at the end proves
  // it.
  press('Enter', { ctrlKey: true });
  press('Enter');
  expect(box('Sales').checked).toBe(true);
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Sales' }).disabled).toBe(true);
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter']) press(key); // Ann is the last row
  expect(screen.getByRole('textbox').getAttribute('aria-activedescendant')).toBe(box(/^Ann/).id);
  // Ann is fixed, so the Enter on her row has added no person to the count.
  expect(screen.getByRole('heading').textContent).toBe('Tour（已选择1个部门）');
  // An input method confirms a word with such an Enter, which mustn't be taken as a choice.
  press('Enter', { isComposing: true });
  press('Enter', { ctrlKey: true });
  // The second press follows at once and mustn't close the dialog again.
  press('Enter', { ctrlKey: true });
  await expect.poll(() => idsOf(close)).toEqual(['Ben', 'Cat']);
  expect(close).toHaveBeenCalledTimes(1);
});

test('“select all” means what is shown, and keeps what was chosen elsewhere', async () => {
  const close = await open(ChoosePeopleModal, { title: 'Tour', fixed: ['Dan'], limit: 4 });
  fireEvent.click(box(/^Ann/));
  await goTo('Tests');
  fireEvent.click(box('全选'));
  // Ann from Company and the two Eves make three; Dan is fixed and isn't counted.
  expect(screen.getByRole('heading').textContent).toBe('Tour（已选择3个人）');
  fireEvent.click(box('全选'));
  // Taking back “select all” removes the Eves but not Ann, who isn't shown here.
  expect(screen.getByRole('heading').textContent).toBe('Tour（已选择1个人）');
  expect(screen.getAllByText(/Eve\d/).map(({ textContent }) => textContent)).toEqual([' | Eve3', ' | Eve4']);
  fireEvent.click(box('全选'));
  await goTo('Company');
  // Sales adds Ben and Cat, which makes five with Ann and the Eves and breaks the limit of four.
  // Without it there are three, or four with Dan, and both fit.
  fireEvent.click(box('Sales'));
  press('Enter', { ctrlKey: true });
  await screen.findByText('群聊人数不能超过4人');
  fireEvent.click(screen.getByRole('button', { name: '移除 Sales' }));
  press('Enter', { ctrlKey: true });
  await expect.poll(() => idsOf(close)).toEqual(['Ann', 'Eve', 'Eve ']);
});

test('with a strip people alone are chosen, and a face leads to the card', async () => {
  const close = await open(ChoosePeopleModal, { title: 'Disk', fixed: ['P1'], hasStrip: true });
  fireEvent.click(box('全选')); // only selects Ann, and none of the departments
  const top = within(await screen.findByRole('group'));
  await act(async () => fireEvent.click(await top.findByRole('button', { name: 'Sales' })));
  await goTo('Team');
  fireEvent.click(box('全选'));
  const arrow = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
  const arrows = () => ['上一位', '下一位'].map(name => !arrow(name).disabled);
  // Seven more people from Team are too many for the strip, which now stands at its end. Two steps
  // back reach the start, and after two removals no arrow is needed.
  expect(arrows()).toEqual([true, false]);
  fireEvent.click(arrow('上一位'));
  fireEvent.click(arrow('上一位'));
  expect(arrows()).toEqual([false, true]);
  for (const name of ['移除 P2', '移除 P3']) fireEvent.click(arrow(name));
  expect(arrows()).toEqual([false, false]);

  const disk = openDialog('volumePermissions', { volume: '1' });
  fireEvent.click(arrow('P1'));
  const card = openDialogs.get().at(-1);
  expect(card).toMatchObject({ name: 'visitCard', input: { id: 'P1' } });
  card?.close(true as never); // a conversation was started, so all dialogs close
  // Goes on only if the dialog under the card has closed too; otherwise the test would time out
  // here.
  await disk;

  press('Enter', { ctrlKey: true });
  await expect.poll(() => idsOf(close)).toEqual(['Ann', 'P4', 'P5', 'P6', 'P7', 'P8']);
});

test('the button says what becomes of the chosen people', async () => {
  // Found by its shortcut, because the rest of its text is what the test watches change.
  const chooser = () => screen.getByRole('button', { name: /Ctrl/ });
  const close = await open(ChoosePeopleModal, { title: 'Tour', mode: 'create-channel' });
  fireEvent.click(box(/^Ann/));
  expect(chooser().textContent).toMatch('发起聊天');
  fireEvent.click(chooser());
  await screen.findByText('不能只选择自己创建频道');
  fireEvent.click(box('Sales'));
  expect(chooser().textContent).toMatch('发起群聊');
  expect(close).not.toHaveBeenCalled();

  // Without this there would be two text boxes and two Anns, and queries for a single element
  // would throw.
  cleanup();
  const addMember = vi.fn();
  await open(ChoosePeopleModal, { title: 'Tour', mode: 'add-group-member', addMember });
  fireEvent.click(box(/^Ann/));
  expect(chooser().textContent).toMatch('加入群聊');
  fireEvent.click(chooser());
  await expect.poll(() => addMember.mock.calls).toMatchObject([[[{ id: 'Ann' }]]]);
});

test.each([
  ['what they do', {}, 'Tester'],
  ['where they are, below the company', { hasStrip: true }, 'Sales - Team'],
])('a hit says %s', async (_, looks, line) => {
  await open(ChoosePeopleModal, { title: 'Tour', ...looks });
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'P1' } });
  const hit = await screen.findByRole('checkbox', { name: /^P1/ });
  expect(hit.closest('label')?.querySelector('.choice-text > small')?.textContent).toBe(line);
});

test('a search begins after a pause, and Enter takes who is found by what was typed before it, and nobody else', async () => {
  const close = await open(SelectSingleUserModal as never, { fixed: ['Ben'] });
  vi.useFakeTimers();
  const find = vi.spyOn(queries, 'findContacts');
  const type = async (value: string, pause: number) => {
    fireEvent.change(screen.getByRole('textbox'), { target: { value } });
    // Enter comes before the search has even begun, so the dialog has to remember it for this
    // text.
    press('Enter');
    await act(() => vi.advanceTimersByTimeAsync(pause));
  };
  // 100 ms are less than the pause of 200, so neither B nor C is searched, and their Enters lapse
  // with them.
  await type('B', 100);
  await type('C', 100);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Da' } });
  await act(() => vi.advanceTimersByTimeAsync(900));
  // Dan has been found, but no Enter followed his text, and those of B and C mustn't choose him.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: '确定' }).disabled).toBe(true);
  await type('Cat', 900);
  expect(find.mock.calls).toEqual([[{ keyword: 'Da' }], [{ keyword: 'Cat' }]]);
  vi.useRealTimers();
  press('Enter');
  const { selectionStart, selectionEnd } = screen.getByRole<HTMLInputElement>('textbox');
  expect([selectionStart, selectionEnd]).toEqual([0, 'Cat'.length]); // the next name replaces it
  fireEvent.click(screen.getByRole('button', { name: '确定' }));
  await expect.poll(() => close.mock.calls[0]?.[0]?.id).toBe('Cat');
});

test('a search that fails says so, and is tried again', async () => {
  const { findContacts } = queries;
  // The failure arrives as an answer with an error code, not as a rejected promise.
  queries.findContacts = () => ({ errCode: -1, error: 'disk I/O error' });
  await open(ChoosePeopleModal, { title: 'Tour' });
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Dan' } });
  const retry = await screen.findByRole('button', { name: '重试' });
  queries.findContacts = findContacts as never;
  fireEvent.click(retry);
  expect(await screen.findByRole('checkbox', { name: /^Dan/ })).toBeTruthy();
});

test('people stand below the first letters of their names, and no letter stands alone', () => {
  const people = ['ben', 'ann', '8'].map(pinyin => ({ id: pinyin, name: pinyin, name_global: '', pinyin }));
  const shown = (count: number) =>
    toRows({ depts: [], people: people.slice(0, count) }, true).map(row => ('letter' in row ? row.letter : keyOf(row)));
  expect(shown(2)).toEqual(['A', 'ann', 'B', 'ben']);
  // '8' begins with no letter, so it goes under '#', after the letters.
  expect(shown(3)).toEqual(['A', 'ann', 'B', 'ben', '#', '8']);
});

/*
 * Tests the search dialogs and the search box of a tab from the outside: keys and clicks go in,
 * and the visible text, the store, the open dialogs and the calls of close are checked. The page's
 * database query is answered from a table of functions by method name, which is refilled before
 * each test. A test that needs another answer replaces an entry before the query is made. The
 * store, the session and the search history are shared by the tests, so the setup puts them back
 * to a known state.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import type { ChannelListItem, Message } from '../../shared/records';
import { openDialogs } from '../services/dialogs';
import { eventBus } from '../services/eventBus';
import { arrive } from '../services/here';
import { recalled } from '../services/messages';
import { setMyLocalTenantConfig, setSession } from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { type NavTab, RootStore } from '../store';
import { Surroundings } from '../widgets/Surroundings';
import { ChatHistorySearchModal, GlobalSearchModal, ModuleSearchBox } from '.';
import { excerptOf } from './results/hits';

const channel = (id: string, more: Partial<ChannelListItem> = {}) =>
  ({ id, type: 'GROUP', name: id, title: id, unreadCount: 0, memberUsers: [], ...more }) as unknown as ChannelListItem;
/**
 * The given fields are spread last and replace the defaults; a given content replaces the whole
 * content object.
 */
const message = (id: string, in_: string, more: Partial<Message> = {}) => ({
  ...{ id, channel: in_, type: 'text/plain', display: `the plan ${id}`, content: {}, creationDate: 1_800_000_000_000 },
  ...{ from: { user: '8', userName: 'Li' }, sendState: 'msg_successful', ...more },
});
const tabs = ['communicate', 'contact', 'application', 'drive'].map(name => ({ uri: `native://${name}` }) as NavTab);

/**
 * Answers by the name of the database method. They are looked up at each request, so a test can
 * exchange one even after rendering.
 */
let queries: Record<string, (data: Record<string, string>) => unknown>;
const people = (...names: string[]) => names.map(name => ({ id: name, name, org_id: 'team' }));

beforeEach(() => {
  localStorage.clear();
  openDialogs.set([]);
  queries = {
    findContacts: () => people('Ann', 'Ben', 'Cat', 'Dan'),
    // A chain of three: company has no parent, tests is below company, and team is below tests.
    // The people belong to team, and their rows read "tests - team", without the company.
    findAllDepts: () =>
      ['company', 'tests', 'team'].map((id, at, all) => ({
        id,
        name: id,
        parent_id: all[at - 1],
        org_type: at ? 1 : 9,
      })),
    // The store has no channel named "gone", neither for this group nor for its message count
    // below; the tests expect no row for it.
    findGroupChannel: () => [
      { id: 'Tour', memberCount: 5 },
      { id: 'gone', memberCount: 2 },
    ],
    findUtilityChannel: () => [],
    getAppByKeyword: () => [{ id: 'tasks', app_name: 'Plans', uri: 'http://tasks.test' }],
    findChannelMsgCountByKeyword: () => [
      { channel: 'Tour', count: 2, msg_id: null, msg_display: null },
      { channel: 'Ann', count: 1, msg_id: 'm9', msg_display: 'my plan' },
      { channel: 'gone', count: 4, msg_id: null, msg_display: null },
    ],
    // Oldest first, the order that findHits expects and reverses.
    findMsgsByChannelAndKeyword: ({ cid }) => [message('old', cid as string), message('new', cid as string)],
    findAllChannelMsgsWithKeywordAndType: () => [message('f1', 'Ann', { content: { name: 'plan.PDF' } })],
    findContactsByIds: () => [],
    findChannelMsgs: () => [],
    findNextChannelMsgs: () => [],
    getMsgById: ({ id }) => message(id as string, 'Tour'),
  };
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as { method: string; data: Record<string, string> };
    return queries[method]?.(data);
  });
  // The user is Dan, who is also among the people found, which the test about chatting with
  // oneself relies on.
  setSession({ profile: { id: 'Dan' } as never, currentEnterprise: 1 });
  // Without this value of 1 the section of the contacts is left out.
  setMyLocalTenantConfig('enable_contacts', 1);
  LocalStoreManager.deleteAllSearchHistoryKeywords();
  arrive();
  // Starts on the contacts tab, so that a switch to the conversations or the applications can be
  // noticed.
  RootStore.dispatch({ type: 'CHANGE_MAIN_TAB', navList: tabs, activeTabId: 'native://contact' });
  RootStore.dispatch({
    type: 'UPDATE_CHANNELS',
    channelList: [channel('Tour'), channel('Ann', { type: 'DIRECT', profile: { id: 'Ann', name: 'Ann' } })],
  });
});
afterEach(() => {
  // Comes first, so that a test with fake timers leaves none behind for the cleanup or the next
  // test.
  vi.useRealTimers();
  cleanup();
});

function show<Props extends object>(View: ComponentType<Props>, props: Props) {
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <View {...props} />
      </Surroundings>
    </Provider>,
  );
}
/**
 * Renders a dialog and returns its mocked close function, by which a test sees whether the dialog
 * wanted to close.
 */
function open<Input>(View: ComponentType<{ input: Input; close: () => void }>, input: Input) {
  const close = vi.fn();
  show(View, { input, close });
  return close;
}
const field = () => screen.getByRole<HTMLInputElement>('textbox');
const type = (value: string) => fireEvent.change(field(), { target: { value } });
/**
 * The keys go to the field even when a row is selected, as the selection is only marked by
 * aria-activedescendant and the focus stays.
 */
const press = (...keys: string[]) => {
  for (const key of keys) fireEvent.keyDown(field(), { key });
};
/** The row that a screen reader reads out while the arrow keys move. */
const selected = () =>
  document.getElementById(field().getAttribute('aria-activedescendant') ?? '')?.querySelector('.hit-text')?.textContent;
/**
 * The asynchronous act lets promises that the click has started settle before the test goes on.
 */
const click = async (text: string | RegExp) => {
  await act(async () => fireEvent.click(screen.getByText(text)));
};

test('a search begins after a pause, and what an older word finds comes too late', async () => {
  vi.useFakeTimers();
  // Holds the resolvers in the order of the calls, so that the test can answer the second search
  // before the first.
  const waiting: ((people: unknown) => void)[] = [];
  const find = vi.fn(() => new Promise(resolve => waiting.push(resolve)));
  queries.findContacts = find;
  open(GlobalSearchModal, {});
  const pause = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  // The search waits 600 ms after a key: 500 is too short, so "p" and "pl" are never searched,
  // while 700 lets "pla" and "plan" through.
  for (const [text, ms] of [
    ['p', 500],
    ['pl', 500],
    ['pla', 700],
    ['plan', 700],
  ] as const) {
    type(text);
    await pause(ms);
  }
  expect(find.mock.calls).toEqual([[{ keyword: 'pla' }], [{ keyword: 'plan' }]]);
  // The answer for "plan" comes first; the late one for "pla" must not replace it.
  await act(async () => waiting[1]?.(people('Newer')));
  await act(async () => waiting[0]?.(people('Older')));
  await pause(10);
  expect(screen.getByText('Newer')).toBeTruthy();
  expect(screen.queryByText('Older')).toBeNull();
  // Nothing is awaited here: an empty keyword hides the results in the same render, without the
  // pause.
  type('');
  expect(screen.queryByText('Newer')).toBeNull();
});

test('the best of each kind stand together, and the arrow keys walk through them', async () => {
  const close = open(GlobalSearchModal, { keyword: 'plan' });
  // Four people are found and three are shown, hence the 1. The line also tells that the results
  // have arrived.
  await screen.findByText('在联系人中查看更多(1)');
  const heard = vi.fn();
  const end = eventBus.addListener('openApp', heard);
  press('ArrowUp', 'Enter');
  expect(selected()).toBeUndefined();
  // Nine presses for eight rows: the last one is reached twice, since the walk stops at the end
  // and doesn't begin again. Titles and the lines for more results are passed over.
  const walked = Array.from({ length: 9 }, () => {
    press('ArrowDown');
    return selected();
  });
  expect(walked).toEqual([
    ...['Anntests - team', 'Bentests - team', 'Cattests - team', 'Tour (5)', 'Tour2条相关聊天消息', 'Annmy plan'],
    ...[expect.stringMatching(/^plan.PDFLi\s+发送于：/), 'Plans', 'Plans'],
  ]);
  await act(async () => press('Enter'));
  end();
  // The selected row is the app, so Enter sends the event, changes the tab, saves the keyword and
  // closes the dialog.
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ id: 'tasks' }));
  expect(RootStore.getState().tabs.activeTabId).toBe('native://application');
  expect(LocalStoreManager.getSearchHistoryKeywords()).toEqual(['plan']);
  expect(close).toHaveBeenCalled();
});

// Each case names the messages to recall and a pattern for the words that must vanish with them:
// the latest message and the file's name in one, both messages of a conversation in the other.
test.each([
  ['everywhere', GlobalSearchModal, { keyword: 'plan' }, ['m9', 'f1'], /my plan|plan\.PDF/],
  ['in a conversation', ChatHistorySearchModal, { keyword: 'plan', channel: 'Tour' }, ['old', 'new'], /the plan/],
])('what is found %s and recalled then can’t be read any more', async (_, View, input, ids, words) => {
  open(View as ComponentType<{ input: object; close: () => void }>, input);
  // Compares the text of whole elements, because highlighting splits a message into several nodes
  // and a search for one node's text would miss it.
  const find = () => screen.queryAllByText((_, element) => words.test(element?.textContent ?? '')).length;
  await expect.poll(find).toBeGreaterThan(0);
  act(() => {
    for (const id of ids) recalled.set(id, true);
  });
  // One notice for each recalled message, and none of the words left.
  expect([find(), screen.getAllByText('消息已被撤回').length]).toEqual([0, ids.length]);
  // The markup is checked too, as an attribute could still contain the words.
  expect(document.body.innerHTML).not.toMatch(words);
});

test('who walks on from a button of the search opens what the arrows have reached', async () => {
  open(GlobalSearchModal, { keyword: 'plan' });
  await screen.findByText('在联系人中查看更多(1)');
  const button = screen.getByRole('button', { name: '清除' });
  // The focus is on a button outside the field; the arrow key has to bring it back to the field
  // and select a row at once.
  button.focus();
  fireEvent.keyDown(button, { key: 'ArrowDown' });
  expect(document.activeElement).toBe(field());
  expect(selected()).toBeTruthy();
});

// The last column is the message to jump to; only the file has one, as it was sent in a message of
// Ann's conversation.
test.each([
  ['a person', 'search_tab_key_contacts', 'Ann', 'Anntests - team', 'Ann', undefined],
  ['a group', 'search_tab_key_chatGroup', 'Tour', 'Tour（5）', 'Tour', undefined],
  ['a file', 'search_tab_key_chat_file', 'plan', 'plan.PDF', 'Ann', 'f1'],
] as const)('%s leads to its conversation', async (_, tab, name, row, id, messageId) => {
  const close = open(GlobalSearchModal, { keyword: 'plan', tab });
  await screen.findAllByText(name);
  press('ArrowDown');
  expect(selected()).toContain(row);
  await act(async () => press('Enter'));
  const { chat, tabs } = RootStore.getState();
  expect([tabs.activeTabId, chat.activeChannel?.id, chat.goTo?.id]).toEqual(['native://communicate', id, messageId]);
  expect(close).toHaveBeenCalled();
});

test('a chat that can’t be begun leaves the search as it is', async () => {
  const close = open(GlobalSearchModal, { keyword: 'plan', tab: 'search_tab_key_contacts' });
  await screen.findByText('Cat');
  // Unlike Ann, Cat has no conversation in the store, so one would have to be begun, and no answer
  // is set up for that.
  await click('Cat');
  await screen.findByText('发起聊天失败，请重试');
  expect(close).not.toHaveBeenCalled();
});

test('nobody begins a chat with themselves', async () => {
  const close = open(GlobalSearchModal, { keyword: 'plan', tab: 'search_tab_key_contacts' });
  await screen.findByText('Dan');
  await click('Dan');
  await screen.findByText('不能只选择自己创建频道');
  // Neither closed nor saved: a keyword enters the history only when something was really opened.
  expect([close.mock.calls, LocalStoreManager.getSearchHistoryKeywords()]).toEqual([[], []]);
});

test('without the conversations a person’s card opens, and no messages are searched', async () => {
  // Leaves out the first tab, the conversations. The sections for groups, messages and files need
  // it and disappear, and a person can only be shown as a card.
  RootStore.dispatch({ type: 'CHANGE_MAIN_TAB', navList: tabs.slice(1), activeTabId: 'native://contact' });
  open(GlobalSearchModal, { keyword: 'plan' });
  await screen.findByText('Ann');
  expect(screen.getAllByRole('tab').map(({ textContent }) => textContent)).toEqual(['全部', '联系人', '应用', '功能']);
  await click('Ann');
  expect(openDialogs.get()).toMatchObject([{ name: 'visitCard', input: { id: 'Ann' } }]);
});

test('a conversation opens to its messages, the newest first, and each of them leads there', async () => {
  const close = open(GlobalSearchModal, { keyword: 'plan', tab: 'search_tab_key_message' });
  await screen.findByText('Tour');
  press('ArrowDown');
  // The first Enter expands the conversation instead of opening it, and its messages are loaded
  // within act.
  await act(async () => press('Enter'));
  press('ArrowDown');
  // The query returns this message last, so its place at the top shows that the page was reversed.
  expect(selected()).toBe('Li：the plan new');
  press('ArrowDown');
  await act(async () => press('Enter'));
  expect(RootStore.getState().chat.goTo).toMatchObject({ id: 'old', isMarked: true });
  expect(close).toHaveBeenCalled();
});

test('what could not be searched is said, and can be tried again', async () => {
  // An answer with an error code must appear as a failure, not as an empty result. The retry then
  // gets an empty list, which has its own text.
  queries.findChannelMsgCountByKeyword = () => ({ errCode: -1, error: 'locked' });
  open(GlobalSearchModal, { keyword: 'plan', tab: 'search_tab_key_message' });
  await screen.findByText('加载失败');
  queries.findChannelMsgCountByKeyword = () => [];
  await click('重试');
  await screen.findByText('暂无搜索结果');
});

test('the box of a tab keeps its results open while the keyboard is in them or in a card above', async () => {
  LocalStoreManager.addSaveSearchHistoryKeyword('plan');
  show(ModuleSearchBox, { tab: 'native://communicate' });
  await act(async () => field().focus());
  await click('plan');
  // Clicking the saved keyword searches for it. Of four people three are shown, and the line
  // offers the remaining one.
  await screen.findByText('查看全部(1)');
  await click('查看全部(1)');
  await screen.findByText('收起');
  // fireEvent returns false when the default action was prevented, which for a mouse press is
  // moving the focus.
  expect(fireEvent.mouseDown(screen.getByText('收起'))).toBe(false); // so the field keeps the focus

  fireEvent.click(screen.getByRole('button', { name: 'Ann的名片' }));
  // The field loses the focus while the card is open, and the results must survive that.
  await act(async () => field().blur());
  expect(openDialogs.get()).toMatchObject([{ name: 'visitCard', input: { id: 'Ann', align: 'right' } }]);
  expect(screen.queryByText('收起')).toBeTruthy();
  // Once the card is closed, the same loss of focus does close the results.
  await act(async () => openDialogs.get()[0]?.close());
  await act(async () => field().focus());
  await act(async () => field().blur());
  expect(screen.queryByText('收起')).toBeNull();
});

test.each([
  ['native://communicate', 'globalSearch', { keyword: 'plan', tab: 'search_tab_key_message', channel: 'Tour' }],
  ['native://contact', 'searchHistory', { keyword: 'plan', channel: 'Tour' }],
] as const)('on the tab %s several messages of a conversation open in the %s', async (tab, name, input) => {
  show(ModuleSearchBox, { tab });
  await act(async () => field().focus());
  // The space at the end must not reach the dialog, whose input has the trimmed keyword.
  type('plan ');
  await click((await screen.findByText('2条相关聊天消息')).textContent ?? '');
  expect(openDialogs.get()).toMatchObject([{ name, input }]);
  // The focus returns there when the dialog is closed.
  expect([field().value, document.activeElement]).toEqual(['', field()]);
});

test('the search of the history shows the messages of the conversation that it was opened for', async () => {
  // The text names the conversation that was asked for, so the test can tell whose messages are
  // shown. It has the keyword twice, once with a capital, and both places must be highlighted.
  queries.findMsgsByChannelAndKeyword = ({ cid }) => [
    message('1', cid as string, { content: { whispers: ['8'] }, display: `Plan of ${cid}, a plan` }),
  ];
  const close = open(ChatHistorySearchModal, { keyword: 'plan', channel: 'Ann' });
  await screen.findByText('1条相关聊天消息'); // its text stands beside it
  const row = (await screen.findByText('定位到聊天')).closest('p');
  expect(row?.textContent).toContain('[悄悄话]Plan of Ann, a plan');
  expect(row?.querySelectorAll('.text-highlighted')).toHaveLength(2);
  // Choosing another conversation replaces the messages, and locating one then leads to Tour
  // rather than to Ann, for whom the dialog was opened.
  await click('Tour');
  await screen.findByText(/of Tour/);
  await click('定位到聊天');
  expect(RootStore.getState().chat.activeChannel?.id).toBe('Tour');
  expect(close).toHaveBeenCalled();
});

test('the keyboard goes from the field to a found message, and stays there while more is found', async () => {
  open(ChatHistorySearchModal, { keyword: 'plan', channel: 'Ann' });
  const [locate] = await screen.findAllByRole('button', { name: '定位到聊天' });
  expect(document.activeElement).toBe(field());
  locate?.focus();
  type('plans');
  // Typing changes the keyword while a found message has the focus; the same button must keep it.
  expect(document.activeElement).toBe(locate);
});

// With 10 characters of lead, a word within the first 20 leaves the start as it is. In the Chinese
// text it stands at 42 with no space before it, so exactly 10 characters are kept. In the English
// text it stands at 137; the 20 characters before it begin with "ny words", and the cut moves to
// the next word.
test.each([
  ['short, a plan', 'short, a plan'],
  [`${'很长'.repeat(20)}计划plan很好`, '…很长很长很长很长计划plan很好'],
  [`${'so many words '.repeat(9)}before the plan`, '…words before the plan'],
])('a line shows where the word stands: %s', (text, line) => {
  // The keyword is in capitals, so each case also shows that the case of letters doesn't matter.
  expect(excerptOf(text, 'PLAN')).toBe(line);
});

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelListItem, Draft, Message } from '../../../shared/records';
import { arrive } from '../../services/here';
import { onPushes } from '../../services/messages';
import { setSession } from '../../services/session';
import { type ActiveChannel, RootStore } from '../../store';
import { takePushes } from '../../store/chat/takePushes';
import { Surroundings } from '../../widgets/Surroundings';
import { MessageRow } from './MessageRow';

const names: Record<string, string> = { 7: 'Me', 8: 'Ann', 9: 'Bo', 10000: 'Cy' };
const LEFT = '10000';
let stored: Message[] = [];
const make = (id: string, more: Partial<Message> = {}): Message => ({
  ...{ id, type: 'text/plain', channel: 'a', content: { text: id }, from: { user: '7' } },
  ...{ creationDate: Date.now(), sendState: 'msg_successful' },
  ...more,
});

function show(type: ChannelListItem['type'], ...messages: Message[]) {
  const channel = {
    ...{ id: 'a', type, members: type === 'DIRECT' ? ['7', '8'] : ['7', '8', '9'] },
    profile: type === 'DIRECT' ? { id: '8' } : undefined,
  };
  RootStore.dispatch({ type: 'OPEN_CHANNEL', activeChannel: channel as ActiveChannel });
  RootStore.dispatch({ type: 'LOAD_FIRST_MSGS', msgList: messages });
  const row = (message: Message) => <MessageRow key={message.id} message={message} hasTime={false} />;
  return render(
    <Provider store={RootStore}>
      <Surroundings>
        <ul>{messages.map(row)}</ul>
      </Surroundings>
    </Provider>,
  ).container;
}

beforeEach(() => {
  setSession({ profile: { id: 7 } });
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as { method: string; data: { uids: string[]; id: string } };
    if (method === 'findContactsByIds')
      return data.uids.flatMap(id => (names[id] ? { id, name: names[id], ...(id === LEFT && { has_left: 1 }) } : []));
    return stored.find(({ id }) => id === data.id);
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('what is written anew mentions the same people, also who has left', async () => {
  const content = { text: '@71 and @72 look', mentions: { 71: '8', 72: LEFT } };
  show('GROUP', make('mine', { content, isRecalled: true, recall: { from: { id: '7', name: 'Me' } } }));
  await act(async () => fireEvent.click(screen.getByText('重新编辑')));
  expect(RootStore.getState().chat.draftMsg).toEqual({
    pieces: [
      { type: 'mention', id: '8', name: 'Ann' },
      { type: 'text', text: 'and ' },
      { type: 'mention', id: LEFT, name: 'Cy' },
      { type: 'text', text: 'look' },
    ],
  });
});

const asked = make('asked');
test.each<[string, Partial<Message>, Draft['mode']]>([
  ['a whisper', { content: { text: 'x', whispers: ['8'] } }, { kind: 'whisper', users: [{ id: '8', name: 'Ann' }] }],
  [
    'a text to be read once',
    { content: { text: 'x', messageType: 'text/burn' } },
    { kind: 'burn', users: [{ id: '8', name: 'Ann' }] },
  ],
  [
    'a reply',
    { type: 'comment/text-plain', content: { text: 'x', message: 'asked' } },
    { kind: 'reply', message: asked },
  ],
  [
    'a reply to what was taken back, too,',
    { type: 'comment/text-plain', content: { text: 'x', message: 'gone' } },
    undefined,
  ],
])('%s that is written anew goes to the same people in the same way', async (_, message, mode) => {
  stored = [asked, make('gone', { isRecalled: true })];
  const recalled = make('mine', { ...message, isRecalled: true, recall: { from: { id: '7', name: 'Me' } } });
  show(mode?.kind === 'burn' ? 'DIRECT' : 'GROUP', recalled);
  await act(async () => fireEvent.click(screen.getByText('重新编辑')));
  await expect.poll(() => RootStore.getState().chat.draftMsg).toEqual({ pieces: [{ type: 'text', text: 'x' }], mode });
});

test('a recalled message leaves a line, and its writer gets the text back for five minutes; a burnt one leaves nothing', () => {
  vi.useFakeTimers();
  const recall = (id: string) => ({ isRecalled: true, recall: { from: { id, name: names[id] } } });
  const burnt = make('burnt', { content: { messageType: 'text/burn' }, ...recall('8') });
  const list = show('GROUP', make('mine', recall('7')), make('theirs', { from: { user: '8' }, ...recall('8') }), burnt);
  expect([...list.querySelectorAll('li')].map(row => row.textContent)).toEqual([
    '你撤回了一条消息重新编辑',
    '"Ann"撤回了一条消息',
  ]);
  act(() => void vi.advanceTimersByTime(300_000));
  expect(screen.queryByText('重新编辑')).toBeNull();
});

test.each([
  ['Ann', { user: '8' }],
  ['Lu', { user: 'left', userName: 'Lu' }],
  ['未知用户', { user: 'never there' }],
])('a screen reader hears in one who wrote a message, what, and when: %s', async (name, from) => {
  show('GROUP', make('m1', { content: { text: 'Lunch?' }, from }));
  await screen.findByRole('listitem', { name: new RegExp(`^${name} Lunch\\? \\d\\d:\\d\\d$`) });
  act(() => void RootStore.dispatch({ type: 'CHANGE_SELECTION_MODE', isSelecting: true }));
  screen.getByRole('checkbox', { name: new RegExp(`^${name} Lunch\\? \\d\\d:\\d\\d$`) });
});

test.each<[string, Partial<Message>]>([
  ['发送失败', { sendState: 'msg_error' }],
  ['悄悄话', { content: { text: 'Lunch?', whispers: ['8'] } }],
])('a screen reader hears what a mark says: %s', async (remark, more) => {
  show('GROUP', make('m1', { content: { text: 'Lunch?' }, ...more }));
  await screen.findByRole('listitem', { name: new RegExp(`^Me ${remark} Lunch\\? `) });
});

test.each<[string, ChannelListItem['type'], Message['states'], string]>([
  ['some of a group have read it', 'GROUP', { sent: ['8', '9', 'gone'], read: ['8'] }, '1人未读'],
  ['one has read it before the server names them all', 'GROUP', { delivered: ['8'], read: ['8'] }, '1人未读'],
  ['all of a group have read it', 'GROUP', { sent: ['8', '9'], delivered: ['8'], read: ['8', '9'] }, '全部已读'],
  ['the other one hasn’t read it', 'DIRECT', { sent: ['8'] }, '未读'],
  ['the other one has read it', 'DIRECT', { sent: ['8'], read: ['8'] }, '已读'],
])('%s', async (_, type, states, receipt) => {
  show(type, make('m1', { states }));
  await screen.findByText(receipt);
});

test('nobody is said to have read a message as long as there has never been a directory', async () => {
  memoryPage.answer('dbQuery', () => []);
  arrive();
  const states = { sent: ['8'], read: [] };
  const list = show('DIRECT', make('m1', { states }), make('m2', { states }));
  await act(() => new Promise(resolve => setTimeout(resolve, 20)));
  expect([...list.querySelectorAll('.receipt')].map(receipt => receipt.textContent?.trim())).toEqual(['', '']);
  cleanup();
  arrive();
});

test('an old picture, which doesn’t say where it lies, shows its name and offers nothing', () => {
  show('GROUP', make('m1', { type: 'media/image', content: { name: 'picnic.png' } }));
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'picnic.png' }).disabled).toBe(true);
  expect(screen.queryByRole('button', { name: '下载' })).toBeNull();
});

test('a picture that can’t be drawn here shows its name', async () => {
  memoryPage.answer('pathFacts', () => ({ isFile: true, isFolder: false, size: 10 }));
  const content = { name: 'map.png', media: '/map.png' };
  show('GROUP', make('m1', { type: 'media/image', content, localPath: '/map.png' }));
  fireEvent.error(await screen.findByAltText('map.png'));
  expect([await screen.findByText('map.png'), screen.queryByAltText('map.png')]).toEqual([expect.anything(), null]);
});

test('who has read a later message has read this one', async () => {
  show(
    'DIRECT',
    make('m1', { states: { sent: ['8'] } }),
    make('m2', { creationDate: Date.now() + 1, states: { read: ['8'] } }),
  );
  await waitFor(() => expect(screen.getAllByText('已读')).toHaveLength(2));
});

test('a reply shows what it answers, until that is recalled', async () => {
  const stop = onPushes(pushes => RootStore.dispatch(takePushes(pushes)));
  const asked = make('m1', { content: { text: '@10 come?', mentions: { 10: 'EVERYBODY' } }, from: { user: '8' } });
  const reply = make('m2', { type: 'comment/text-plain', content: { text: 'yes', message: 'm1' } });
  stored = [asked];
  show('GROUP', reply);
  const quote = await screen.findByText('Ann', { selector: 'bdi' });
  expect(quote.closest('button')?.textContent).toBe('Ann：@全部成员 come?');

  stored = [{ ...asked, isRecalled: true, recall: { from: { id: '8', name: 'Ann' } } }];
  const command = { context: { action: 'client.chat.message.recall', params: { messageId: 'm1' } }, from: { id: 8 } };
  act(() => {
    memoryPage.emit('recalled', ['m1']);
    memoryPage.emit('command', { action: {}, request: {}, body: { ...command, channel: 'a' } });
  });
  await screen.findByText('"Ann"撤回了一条消息');
  stop();
});

test('ticked messages keep the order in which they were written, and there are fifty at most', async () => {
  const messages = Array.from({ length: 51 }, (_, at) => make(`m${at}`, { creationDate: at }));
  act(() => void RootStore.dispatch({ type: 'CHANGE_SELECTION_MODE', isSelecting: true }));
  show('GROUP', ...messages, make('whisper', { content: { text: '', whispers: ['8'] } }));
  act(() => void RootStore.dispatch({ type: 'CHANGE_SELECTION_MODE', isSelecting: true }));
  const boxes = screen.getAllByRole('checkbox');
  for (const box of [...boxes].reverse()) fireEvent.click(box);
  const { selectedMsgs: ticked = [] } = RootStore.getState().chat;
  expect(ticked.map(({ id }) => id)).toEqual(messages.slice(1).map(({ id }) => id));
});

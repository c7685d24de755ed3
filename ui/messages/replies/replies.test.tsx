/*
 * Runs the replies against the real store and an in-memory page that answers in place of the
 * server. The same exchange is tried in the dialog and on the page, then come recalls, the change
 * to another conversation and the form of mentions. Store, address and the set of recalled
 * messages are shared by all tests, so each has to be put back.
 */
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { createRef } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelListItem, Message, SocketRequest } from '../../../shared/records';
import type { Editor } from '../../composer/editor';
import { recalled } from '../../services/messages';
import { setSession } from '../../services/session';
import { RootStore } from '../../store';
import { openChannel } from '../../store/chat/openChannel';
import { Surroundings } from '../../widgets/Surroundings';
import { ChatView } from '../ChatView';
import { CommentDetailModal } from './CommentDetailModal';
import { CommentMentionInput } from './CommentMentionInput';

const channel = { id: 'a', type: 'GROUP', title: 'Tour' } as ChannelListItem;
const make = (id: string, text: string) => ({
  ...{ id, type: 'text/plain', channel: 'a', content: { text }, from: { user: '8' }, creationDate: 0 },
  sendState: 'msg_successful',
});
const show = (view: React.ReactNode) =>
  render(
    <Provider store={RootStore}>
      <Surroundings>{view}</Surroundings>
    </Provider>,
  );
/** The replies that were sent to the server. */
const sent = () =>
  memoryPage.sent.flatMap(({ name, data }) => (name === 'sendToChat' ? ((data as SocketRequest).body ?? []) : []));

beforeEach(() => {
  setSession({ profile: { id: 7 } });
  // Emptied in place, since the page goes on using this same array.
  memoryPage.sent.length = 0;
  memoryPage.answer('dbQuery', () => []);
  // Whatever is asked for, the answer is this one reply, so r1 turns up in more than one test.
  memoryPage.answer('queryChat', () => ({ action: { status: 200 }, body: [make('r1', 'first reply')] }));
  memoryPage.answer('sendToChat', () => ({ action: { status: 200 }, body: make('r2', 'second reply') }));
  // The reset has to come first, because link and open channel are then set on the cleared store.
  RootStore.dispatch({ type: 'RESET' });
  RootStore.dispatch({ type: 'CHANGE_LINK', socketStatus: 'connected', socketError: 'none' });
  RootStore.dispatch({ type: 'OPEN_CHANNEL', activeChannel: channel });
});
afterEach(() => {
  cleanup();
  // Otherwise the next ChatView would start on the replies that the address still names.
  location.hash = '';
});

test.each([
  [
    'in a dialog',
    () => show(<CommentDetailModal input={{ message: make('m1', 'Lunch?') as Message }} close={() => {}} />),
  ],
  [
    'on a page of their own',
    () => {
      // Set before the view is drawn, which reads the address right away.
      location.hash = '#/channel/a/commentview/m1/a/Ann';
      show(<ChatView channel={channel} />);
    },
  ],
])('the replies to a message stand %s, and one more is written there', async (_, open) => {
  open();
  await screen.findByText('first reply');
  // Gives text for the plain type only, so the editor finds no other form to paste.
  const clipboardData = { getData: (type: string) => (type === 'text/plain' ? 'second reply' : ''), files: [] };
  fireEvent.paste(screen.getByRole('textbox'), { clipboardData });
  fireEvent.click(screen.getByRole('button', { name: '发送' }));
  // Looks only within entries, because the same words have just stood in the editor.
  await screen.findByText('second reply', { selector: '.reply-entry *' });
  // Throws if there is no such heading, so it is a check in itself: one reply loaded and one added
  // make 2.
  screen.getByRole('heading', { name: /\(2\)/ });
  expect(sent()).toMatchObject([{ type: 'comment/text-plain', text: 'second reply', message: 'm1' }]);
});

test('neither a message nor a reply can be read there once it is recalled', async () => {
  show(<CommentDetailModal input={{ message: make('m8', 'Dinner?') as Message }} close={() => {}} />);
  await screen.findByText('first reply');
  act(() => {
    // Both are on screen already, so this tries the live change and not just the first drawing.
    for (const id of ['m8', 'r1']) recalled.set(id, true);
  });
  expect(screen.getAllByText('消息已被撤回')).toHaveLength(2);
  expect(screen.queryByText(/Dinner|first reply/)).toBeNull();
  // The first reply has the id r1 in the next test as well and would stay hidden there.
  recalled.clear();
});

test('whoever opens a conversation gets its messages, not the replies that stood there', async () => {
  location.hash = '#/channel/a/commentview/m1/a/Ann';
  show(<ChatView channel={channel} />);
  await screen.findByText('first reply');
  // The view keeps its channel prop and the address named m1 until now, so the opening itself must
  // lead away from the replies.
  await act(() => RootStore.dispatch(openChannel({ ...channel, id: 'b' })));
  await waitFor(() => expect(screen.queryByText('first reply')).toBeNull());
});

test('a mention stands in a reply as a link to its person, with one blank', () => {
  const inputRef = createRef<Editor>();
  const onChange = vi.fn();
  // The blank after the mention is taken out on reading and put back on writing. If it weren't
  // taken out, two would stand before "and".
  const value = '[@#Ann#](ravo-contact://8) and ';
  show(<CommentMentionInput {...{ value, inputRef, onChange }} placeholder="" onSend={() => {}} />);
  act(() => inputRef.current?.insertMention({ id: '10', name: '全部成员' }));
  // The old text comes back unchanged, and the new mention brings its own single blank.
  expect(onChange).toHaveBeenLastCalledWith(`${value}[@#全部成员#](ravo-contact://10) `);
});

import { fireEvent, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { type ChatMessage, type Message, toMessage } from '../../../shared/records';
import { workedMs } from '../../../testing/work';
import { openDialogs } from '../../services/dialogs';
import { arrive } from '../../services/here';
import { messagesIn } from '../../services/messages';
import { setSession } from '../../services/session';
import { pause } from '../../services/utils/waiting';
import { burnLeftOver } from './burn';
import { MarkdownText } from './MarkdownText';
import { cardOf, cards, MessageBody } from './MessageBody';
import { MessageText } from './MessageText';
import { RichTextCard } from './RichTextCard';
import { useQuoted } from './useQuoted';

const shown = (text: string) => render(<MarkdownText text={text} />).container.firstElementChild as Element;

const foreign = (address: string) => `/.foreign/${encodeURIComponent(address)}`;
test.each([
  ['https://a.test/a.png', foreign('https://a.test/a.png')],
  ['http://chat.test/api/sys/v3.0/user/sign_out', foreign('http://chat.test/api/sys/v3.0/user/sign_out')],
  ['http://tessaly.localhost/.file/%2Fetc', foreign('http://tessaly.localhost/.file/%2Fetc')],
  ['/.media/http%3A%2F%2Fchat.test', foreign('http:///.media/http%3A%2F%2Fchat.test')],
  ['data:image/png;base64,AA==', null],
])('a picture at %s is fetched in nobody’s name', (address, source) =>
  expect(shown(`![a](<${address}>)`).querySelector('img')?.getAttribute('src')).toBe(source),
);

test.each([
  ['a report', '# Done\n\n- one\n  - two\n\n> **all** `good`\n'.repeat(30), true],
  ['a line across', '- '.repeat(40), true],
  ['lists in lists', `${'- '.repeat(10_000)}x`, false],
  ['quotations in quotations', `${'>'.repeat(5000)}x`, false],
  ['more lists than anybody reads', '+ 1. \n'.repeat(3000), false],
  ['an album', '![a](https://a.test/a.png) '.repeat(100), false],
  ['a book', 'word '.repeat(10_000), false],
])('%s holds nobody up', (_, text, isMarkdown) => {
  shown('a'); // the first text takes longer than all others
  const started = workedMs();
  const body = shown(text);
  expect(workedMs() - started).toBeLessThan(500);
  expect(body.matches(isMarkdown ? '.markdown-text' : '.message-text')).toBe(true);
  if (!isMarkdown) expect(body.textContent === text).toBe(true);
});

test('what a bot sends in place of a text is shown as code', async () => {
  const said = { id: 'm1', type: 'text/markdown', channel: 'c1', creationDate: 1, content: { text: { rows: [1] } } };
  const message = toMessage(said as unknown as ChatMessage, 7) as Message<'text/markdown'>;
  render(<RichTextCard message={message} place="conversation" />);
  expect((await screen.findByText('{"rows":[1]}', { selector: 'pre > code' })).className).toBe('');
});

test('a message that can’t be drawn costs its own place, until it has changed', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const show = (...contents: unknown[]) =>
    contents.map((content, place) => (
      <MessageBody key={String(place)} message={{ type: 'text/plain', content } as Message} place="conversation" />
    ));
  const { container, rerender } = render(show({ text: 'one ' }, { text: 'two', mentions: null }));
  expect(container.textContent).toBe('one 这条消息无法显示');
  rerender(show({ text: 'one ' }, { text: 'two' }));
  expect(container.textContent).toBe('one two');
});

test('a found word is marked wherever it stands in a text', () => {
  const text = 'the plan: a.test/plan, @7';
  const { container } = render(<MessageText text={text} mentions={{ 7: 'planner' }} keyword="plan" />);
  const marks = [...container.querySelectorAll('.text-highlighted')];
  expect(marks.map(mark => mark.parentElement?.textContent)).toEqual(['the plan: ', 'a.test/plan', '@planner']);
});

test('a drawing that is sent as a picture is a file', () => {
  const picture = (media: string) => ({ type: 'media/image', content: { raw: { media } } }) as unknown as Message;
  expect(cardOf(picture('/a/b.SVG'))).toBe(cards['file/regular-file']);
  expect(cardOf(picture('/a/b.png'))).toBe(cards['media/image']);
});

test('a file that a forward brings along doesn’t pass for one that is here', () => {
  const file = { name: 'contract.docx', media: '/mallory', size: 1, category: '' };
  const entry = { ...file, type: 'file/regular-file', tmpId: 'bob', sendUserId: '8', sendUserName: 'Bob', sendTime: 1 };
  expect(messagesIn([entry], 'c1', 'm1')).toMatchObject([{ id: 'm1_0', content: file }]);

  const quoted = { message: 'bob', parentMsgSender: 8, msgType: 'file/regular-file' };
  const content = { text: '', message: JSON.stringify({ ...quoted, parentLinkContent: JSON.stringify(file) }) };
  const reply = toMessage({ id: 'm2', type: 'text/plain', channel: 'c1', creationDate: 1, content }, 7);
  const { result } = renderHook(() => useQuoted(reply));
  return waitFor(() => expect(result.current).toMatchObject({ id: 'm2_quoted', from: { user: '8' }, content: file }));
});

test('what a merged message or a quote can’t show leaves its neighbours alone', async () => {
  const make = (type: string, content: object) =>
    toMessage({ id: 'm1', type, channel: 'c1', creationDate: 1, content } as ChatMessage, 7);
  const show = (message: Message) => render(<MessageBody message={message} place="conversation" />).container;
  const ann = { sendUserId: '8', sendUserName: 'Ann' };
  const messageList = [
    { type: 'extended/card', detail: '{"type":"daily"}', sendTime: 3, ...ann },
    { type: 'text/plain', text: 'later', sendTime: 2 },
    { type: 'text/plain', text: 'early', sendTime: 1, ...ann },
    null,
  ];
  expect(show(make('extended/complex-message', { messageList })).textContent).toBe(
    '聊天记录Ann：earlylaterAnn：[每日要情消息]聊天记录',
  );
  const reply = show(make('text/plain', { text: 'yes', message: '{"isTransmitMsg":true}' }));
  await waitFor(() => expect(reply.textContent).toBe('[新消息]yes'));
  const toVoice = { isTransmitMsg: true, msgType: 'media/voice', parentLinkContent: '{}' };
  const answer = show(make('text/plain', { text: 'heard', message: JSON.stringify(toVoice) }));
  await waitFor(() => expect(answer.textContent).toBe('[语音]heard'));
  const lost = show(make('comment/text-plain', { text: 'no' }));
  fireEvent.click(await within(lost).findByText('[新消息]'));
  expect(openDialogs.get()).toEqual([]); // there is nothing to answer
});

test('without a link nobody says that what a reply answers was taken back', async () => {
  setSession({ profile: { id: 7 } });
  const make = (id: string, content: object) => ({ id, type: 'text/plain', channel: 'c1', creationDate: 1, content });
  const reply = toMessage({ ...make('m2', { message: 'm1' }), type: 'comment/text-plain' } as ChatMessage, 7);
  const ask = vi.fn(() => ({ action: { status: 503, errcode: 'ConnectError' } }));
  memoryPage.answer('queryChat', ask);
  const { result } = renderHook(() => useQuoted(reply));
  await waitFor(() => expect(ask).toHaveBeenCalled());
  memoryPage.answer('queryChat', () => ({ action: { status: 200 }, body: make('m1', { text: 'Lunch?' }) }));
  await waitFor(() => {
    memoryPage.emit('linkChanged', { status: 'connected', socketError: 'none' });
    expect(result.current).toMatchObject({ content: { text: 'Lunch?' } });
  });
});

test('what was read once without a link can’t be read again, and is deleted as soon as its enterprise’s server can', async () => {
  const enter = (currentEnterprise: string) => {
    setSession({ profile: { id: 7 }, currentEnterprise });
    arrive();
  };
  enter('12');
  const end = burnLeftOver();
  const content = { text: 'The code is 1234', messageType: 'text/burn' };
  const said = { id: 'm1', type: 'text/plain', channel: 'c1', creationDate: 1, content, from: { user: 8 } };
  let reply: object = { action: { status: 503, errcode: 'ConnectError' } };
  const recall = vi.fn(() => reply);
  memoryPage.answer('sendToChat', recall);
  const message = toMessage(said as unknown as ChatMessage, 7) as Message<'text/plain'>;
  const card = <RichTextCard message={message} place="conversation" />;
  const { unmount } = render(card);
  fireEvent.click(screen.getByRole('button'));
  await waitFor(() => expect(recall).toHaveBeenCalledTimes(1));
  unmount();
  render(card);
  expect(screen.getByRole<HTMLButtonElement>('button').disabled).toBe(true);

  reply = { action: { status: 200 }, body: { errCode: 500 } };
  const connect = async () => {
    for (let times = 0; times < 2; times++)
      memoryPage.emit('linkChanged', { status: 'connected', socketError: 'none' });
    await pause(10);
  };
  enter('13');
  await connect();
  expect(recall).toHaveBeenCalledTimes(1);
  enter('12');
  await connect();
  const tries = recall.mock.calls.length;
  reply = { action: { status: 200 } };
  await connect();
  await connect();
  expect(recall).toHaveBeenCalledTimes(tries + 1);
  end();
});

test('a text that consists of the searched word holds nobody up', () => {
  const started = workedMs();
  const { container } = render(<MessageText text={'word '.repeat(300_000)} keyword="word" />);
  expect(workedMs() - started).toBeLessThan(1000);
  expect(container.querySelector('.text-highlighted')).toBeNull();
});

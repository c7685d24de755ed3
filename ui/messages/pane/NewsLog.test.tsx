/*
 * Checks what the log reads out by emitting pushes on an in-memory page and by drawing the list
 * again with changed send states. Lines appear only when a burst of 500 ms has ended, so the
 * expectations poll instead of looking once.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { Message } from '../../../shared/records';
import { recalled } from '../../services/messages';
import { setSession } from '../../services/session';
import { Surroundings } from '../../widgets/Surroundings';
import { NewsLog } from './NewsLog';

// The user is 7, so a message from "7" counts as their own and isn't read out.
setSession({ profile: { id: 7 } });
memoryPage.answer('dbQuery', () => [{ id: '8', name: 'Ann' }]);

/**
 * Counts on through all tests: an id recalled in one test never silences a message of another.
 */
let lastId = 0;
const make = (text: string, more: Partial<Message> = {}): Message => ({
  ...{ id: `m${++lastId}`, type: 'text/plain', channel: 'a', creationDate: 0, content: { text }, from: { user: '8' } },
  sendState: 'msg_successful',
  ...more,
});
const show = (msgList: Message[]) => (
  <Surroundings>
    <NewsLog channel="a" msgList={msgList} />
  </Surroundings>
);
/**
 * One row per paragraph, so number and order of the lines are compared, too. An empty log gives an
 * empty text.
 */
const said = () => [...screen.getByRole('log').querySelectorAll('p')].map(line => line.textContent).join('\n');
const push = (messages: Message[]) =>
  act(async () => {
    for (const message of messages) memoryPage.emit('newMessage', message);
  });

test('what others write in the open conversation is read out, many lines at once by their number and the last', async () => {
  render(show([make('old')]));
  await push([make('Lunch?'), make('mine', { from: { user: '7' } }), make('elsewhere', { channel: 'b' })]);
  await expect.poll(said).toBe('Ann: Lunch?');
  // Four lines are more than the three that are read out singly, so the count and the last one
  // remain.
  await push(['1', '2', '3', '4'].map(text => make(text)));
  await expect.poll(said).toBe('4 条新消息\nAnn: 4');
});

test('what is recalled is gone for whoever hears the window, too, and isn’t read out any more', async () => {
  render(show([]));
  const [first, second, third] = [make('1'), make('2'), make('3')];
  await push([first, second]);
  // The second line goes although it has been read out already, and the first stays.
  act(() => recalled.set(second.id, true));
  await expect.poll(said).toBe('Ann: 1');
  act(() => recalled.set(first.id, true));
  await expect.poll(said).toBe('');
  await push([third]);
  await expect.poll(said).toBe('Ann: 3');
});

test('that a message has failed is read out once, and not of those that had failed before', async () => {
  const sending = make('now', { sendState: 'msg_loading' });
  // This one is never seen on its way, so its failure isn't news.
  const before = make('before', { sendState: 'msg_error' });
  const { rerender } = render(show([before, sending]));
  const failed: Message = { ...sending, sendState: 'msg_error' };
  rerender(show([before, failed]));
  await expect.poll(said).toBe('发送失败: now');
  await push([make('Lunch?')]);
  // The failed message is still in the list, but no longer among those waiting, so it isn't
  // announced again.
  rerender(show([before, failed, make('Lunch?')]));
  await expect.poll(said).toBe('Ann: Lunch?');
});

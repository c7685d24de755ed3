import { fireEvent, render, screen, within } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { Message } from '../../../shared/records';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { DialogLayer } from '../../frame/dialogs';
import { openDialogs } from '../../services/dialogs';
import { MessageApi, messagesIn } from '../../services/messages';
import { ChannelApi } from '../../services/servers';
import { signIn } from '../../services/session/signIn.fixture';
import { RootStore } from '../../store';
import { Surroundings } from '../../widgets/Surroundings';
import { FavoriteChatMsgDetailWindow } from './FavoriteChatMsgDetailWindow';
import { FavoritesPage } from './FavoritesPage';

let platform: Platform;

beforeAll(async () => {
  platform = await startPlatformForPage();
  await signIn(platform.accounts[0]);
  memoryPage.answer('dbQuery', () => []);
  for (const { id } of await MessageApi.getFavorites()) await MessageApi.deleteFavorite(id);
});
afterAll(() => platform.close());

const text = (text: string) => ({ type: 'text/plain', text, sendTime: 1, sendUserId: '1', sendUserName: 'Ann' });
const keep = (messageType: string, messageList: unknown, channel: unknown = 'gone') =>
  ChannelApi.addFavorite({
    type: 'CHANNEL_MESSAGE',
    source: 'channel_message://gone/1',
    content: JSON.stringify({ messageType, singleMember: 'Old friends', channel, messageList }),
  });

test('a broken favorite hides no other, and one that the server keeps stays', async () => {
  await keep(
    'extended/complex-message',
    [1, 2, 3, 4, 5].map(n => text(`line ${n}`)),
  );
  await keep('text/plain', [text('no channel')], null);
  await keep('text/plain', [null]);
  await ChannelApi.addFavorite({ type: 'CHANNEL_MESSAGE', source: 'x', content: 'no JSON' });
  await keep('text/plain', [text('see a.test/b?c=1')]);
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <FavoritesPage isShow />
        <DialogLayer />
      </Surroundings>
    </Provider>,
  );
  const rows = async () => (await screen.findAllByRole('listitem')).map(row => row.querySelector('.favorite-body'));
  const [single, merged] = await rows();
  expect(single?.querySelector('a')?.href).toBe('http://a.test/b?c=1');
  expect([...(merged?.querySelectorAll('p') ?? [])].map(({ textContent }) => textContent)).toEqual([
    ...[1, 2, 3, 4].map(n => `Ann：line ${n}`),
    '...',
  ]);
  expect(within(merged?.parentElement as HTMLElement).queryByRole('button', { name: '转发' })).toBeNull();

  const remove = async () => fireEvent.click(await screen.findByRole('button', { name: /确定/ }));
  await platform.control.misbehave('DELETE /rest/favorite/{id}', { status: 500, times: 1 });
  fireEvent.click(within(single?.parentElement as HTMLElement).getByRole('button', { name: '删除' }));
  await remove();
  await screen.findByText('删除失败');
  expect(await rows()).toHaveLength(2);
  await remove();
  await screen.findByText('删除成功');
  expect(await rows()).toHaveLength(1);
});

test('an old reply says what it says wherever that stands, or that it is one', async () => {
  const said = { type: 'txt_comment', source: '', sendTime: 1 };
  const replies = [{ ...said, text: 'Yes' }, { ...said, text: 'No', content: { text: '' } }, said];
  for (const reply of replies) await keep('txt_comment', [reply]);
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <FavoritesPage isShow />
      </Surroundings>
    </Provider>,
  );
  for (const words of ['Yes', 'No', '[回复]']) await screen.findByText(words);
});

test('the window of a favorite has the keyboard at once, and Escape closes it after what is open in it', async () => {
  const [message] = messagesIn([text('Lunch?')], 'a');
  const input = { collectId: '1', collectTime: 0, messageType: 'text/plain', channel: 'a', channelName: 'Ann' };
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <FavoriteChatMsgDetailWindow input={{ ...input, messageList: [message as Message] }} />
        <DialogLayer />
      </Surroundings>
    </Provider>,
  );
  expect(document.activeElement).toBe(screen.getByRole('list'));
  const pressEscape = () => {
    memoryPage.sent.length = 0;
    fireEvent.keyDown(document.activeElement as Element, { key: 'Escape', keyCode: 27 });
    return memoryPage.sent.some(({ name }) => name === 'close');
  };
  fireEvent.click(screen.getByRole('button', { name: '删除' }));
  await screen.findByRole('dialog');
  expect(pressEscape()).toBe(false);
  await expect.poll(() => openDialogs.get()).toEqual([]);
  expect(pressEscape()).toBe(true);
});

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import type { ContactRow } from '../../shared/records';
import { afterDialogs, openDialogs } from '../services/dialogs';
import { setSession } from '../services/session';
import { RootStore } from '../store';
import { leaveConversations } from '../store/tabs.fixture';
import { Surroundings } from '../widgets/Surroundings';
import { DialogLayer } from './dialogs';
import { UrlSchemeChatOpener } from './UrlSchemeChatOpener';

const people = [
  { id: '7', name: '董伟', mobile: '139' },
  { id: '8', name: '欧阳启明', name_global: 'Qiming Ouyang', mobile: '138' },
] as Partial<ContactRow>[] as ContactRow[];
const group = { id: 'g1', type: 'GROUP', name: '设计评审', creationDate: 0, unreadCount: 0 };

beforeEach(() => {
  setSession({ profile: { id: 7 }, currentEnterprise: '3' });
  memoryPage.answer('dbQuery', query => {
    const { method, data } = query as { method: string; data: Record<string, string> };
    if (method === 'getContactById') return people.find(({ id }) => id === data.uid);
    if (method === 'getContactByPhone') return people.find(({ mobile }) => mobile === data.phone);
    return undefined;
  });
  RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList: [group as never] });
  RootStore.dispatch({ type: 'INIT_CONTACTS_SUCCESS', state: 'success' });
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <UrlSchemeChatOpener />
        <DialogLayer />
      </Surroundings>
    </Provider>,
  );
});
afterEach(() => {
  for (const { close } of openDialogs.get()) close();
  cleanup();
  localStorage.removeItem('lang');
});

const own = { channelType: 'private', loginPhone: '139', groupId: '138', orgCode: 3 };
const click = (data: object, mode = 'chat') => {
  const url = `quoncloud://any?params=${btoa(JSON.stringify({ mode, data }))}`;
  act(() => memoryPage.emit('openLink', { url }));
};

test.each([
  ['缺少必要的信息，无法与对方发起聊天。', { groupId: undefined }],
  ['两端登录企业不一致，请确保登录同一企业后再重试。', { orgCode: 4 }],
  ['两端登录账号不一致，请确保登录同一账号后再重试。', { loginPhone: '138' }],
  ['不可与自己发起聊天。', { groupId: '139' }],
  ['未找到对应的聊天，将无法发起聊天。', { groupId: '137' }],
  ['确定要和欧阳启明发起聊天?', {}],
  ['是否打开群聊设计评审?', { channelType: 'group', groupId: 'g1' }],
])('%s', async (message, data) => {
  click({ ...own, ...data });
  expect(await screen.findByText(message)).toBeTruthy();
});

test('the colleague is called as everywhere, and the composer gets the keyboard only after the question', async () => {
  localStorage.lang = 'en-US';
  click(own);
  await screen.findByText('Confirm to initiate a chat with Qiming Ouyang?');
  const takeKeyboard = vi.fn();
  afterDialogs(takeKeyboard);
  expect(takeKeyboard).not.toHaveBeenCalled();
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape', keyCode: 27 });
  await waitFor(() => expect(takeKeyboard).toHaveBeenCalled());
});

test('the newest link counts, and its group is shown whatever the user is at', async () => {
  leaveConversations();
  RootStore.dispatch({ type: 'SHOW_SETTINGS', display: true });
  click(own);
  click({ ...own, channelType: 'group', groupId: 'g1' });
  await screen.findByText('是否打开群聊设计评审?');
  for (const url of ['quoncloud://any', 'quoncloud://any?params=%%%']) act(() => memoryPage.emit('openLink', { url }));
  click(own, 'call');
  fireEvent.click(screen.getByRole('button', { name: '确定' }));
  await waitFor(() => expect(RootStore.getState().chat.activeChannel?.id).toBe('g1'));
  const { settings, tabs } = RootStore.getState();
  expect([settings.isShown, tabs.activeTabId]).toEqual([false, 'native://communicate']);
});

test('a link that has started the program waits for the directory', async () => {
  act(() => void RootStore.dispatch({ type: 'INIT_CONTACTS_START', state: 'start' }));
  click(own);
  await new Promise(resolve => setTimeout(resolve, 50));
  expect(screen.queryByRole('dialog')).toBeNull();
  act(() => void RootStore.dispatch({ type: 'INIT_CONTACTS_SUCCESS', state: 'success' }));
  expect(await screen.findByText('确定要和欧阳启明发起聊天?')).toBeTruthy();
});

test('a link is followed once, though the directory is loaded anew', async () => {
  click(own);
  await screen.findByText('确定要和欧阳启明发起聊天?');
  memoryPage.sent.length = 0;
  act(() => void RootStore.dispatch({ type: 'INIT_CONTACTS_START', state: 'start' }));
  act(() => void RootStore.dispatch({ type: 'INIT_CONTACTS_SUCCESS', state: 'success' }));
  expect(memoryPage.sent).toEqual([]);
});

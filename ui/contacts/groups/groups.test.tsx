import { act, fireEvent, render, screen, within } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelRecord, SocketRequest } from '../../../shared/records';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { DialogLayer } from '../../frame/dialogs';
import { ChannelApi } from '../../services/servers';
import { setMyLocalTenantConfig } from '../../services/session';
import { signIn } from '../../services/session/signIn.fixture';
import { type ActiveChannel, RootStore } from '../../store';
import { loadGroupNotice } from '../../store/chat/groupNotice';
import { Surroundings } from '../../widgets/Surroundings';
import { ChannelDetailView } from './ChannelDetailView';

// In tests the widget library gives all its dialogs the same id, and can't tell which one is on top.
vi.stubEnv('NODE_ENV', 'development');

let platform: Platform;
let me: string;
let ann: string;
let ben: string;

beforeAll(async () => {
  platform = await startPlatformForPage();
  [me, ann, ben] = platform.accounts.map(({ id }) => id) as [string, string, string];
  await signIn(platform.accounts[0]);
  setMyLocalTenantConfig('enable_contacts', 1);
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as { method: string; data: { channel: ChannelRecord; uids: string[] } };
    if (method === 'saveAndLoadChannel') return { title: data.channel.name, ...data.channel };
    return method === 'findContactsByIds' ? data.uids.map(id => ({ id, name: `No. ${id}` })) : undefined;
  });
  memoryPage.answer('sendToChat', request => {
    const { action, body } = request as SocketRequest;
    return platform.control.write(me, action.path?.split('/')[2] ?? '', body as never).then(written => ({
      action: { status: 200 },
      body: written,
    }));
  });
});
afterAll(() => platform.close());
function open(channel: Partial<ActiveChannel>) {
  const activeChannel = { name: 'Tour', title: 'Tour', type: 'GROUP', ...channel } as ActiveChannel;
  RootStore.dispatch({ type: 'OPEN_CHANNEL', activeChannel });
  const { members: _, administrators: __, ...listed } = activeChannel;
  RootStore.dispatch({ type: 'UPDATE_CHANNELS', channelList: [listed] });
  const people = activeChannel.members?.map(id => ({ id, display: `No. ${id}` })) ?? [];
  RootStore.dispatch({ type: 'LOAD_MEMBERS', membersDisplay: [{ id: '10', display: 'all' }, ...people] });
  RootStore.dispatch({ type: 'CHANGE_LINK', socketStatus: 'connected' } as never);
  RootStore.dispatch({ type: 'LOAD_GROUP_MEMBER_LIMIT', groupMemberLimit: 500 });
  const close = vi.fn();
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <ChannelDetailView onClose={close} />
        <DialogLayer />
      </Surroundings>
    </Provider>,
  );
  return close;
}
async function openNew(changes?: object) {
  const { id } = await ChannelApi.createChannel({ members: [me, ann, ben], name: 'Tour' });
  return { id, close: open({ id, owner: me, members: [me, ann, ben], administrators: [me], ...changes }) };
}
const press = async (name: string | RegExp, place: HTMLElement = document.body) => {
  const button = await within(place).findByRole('button', { name });
  await act(async () => fireEvent.click(button));
};
const answer = async (name: string) => press(new RegExp(`${name}$`), (await screen.findAllByRole('dialog')).at(-1));

test.each<[string, () => Partial<ActiveChannel>, string]>([
  ['its owner', () => ({ owner: me }), '14 of all name add remove manage dismiss'],
  [
    'an administrator',
    () => ({ owner: ann, administrators: [me], admin_invite_only: true }),
    '14 of all name add remove manage quit',
  ],
  ['a member', () => ({ owner: ann, administrators: [ben] }), '14 of all name add quit'],
  ['a member who may invite nobody', () => ({ owner: ann, admin_invite_only: true }), '14 of all name quit'],
  ['who answers for a service account', () => ({ owner: me, serviceId: '7' }), '14 of all add remove'],
  ['the other one of two', () => ({ type: 'DIRECT', members: [me, ann] }), '1 of add'],
])('%s finds what they may do', (_, channel, expected) => {
  open({ id: 'c', members: [me, ann, ...Array.from({ length: 18 }, (_, one) => `m${one}`)], ...channel() });
  const names = {
    all: '查看全部群成员(20)',
    name: 'Tour',
    add: '添加',
    remove: '移除',
    manage: '群管理',
    dismiss: '解散群聊',
    quit: '退出群聊',
  };
  const found = Object.entries(names).filter(([, name]) => {
    const button = screen.queryByRole<HTMLButtonElement>('button', { name });
    return button && !button.disabled;
  });
  const members = screen.getAllByText(/^No\. /).length;
  expect(`${members} of ${found.map(([name]) => name).join(' ')}`).toBe(expected);
});

test('whom a search among the members finds stands in place of all the rest', () => {
  open({ id: 'c', owner: ann, members: [me, ann, ...Array.from({ length: 18 }, (_, one) => `m${one}`)] });
  fireEvent.change(screen.getByRole('textbox', { name: '搜索群成员' }), { target: { value: '. m1' } });
  expect(screen.getAllByText(/^No\. /)).toHaveLength(9);
  screen.getByRole('button', { name: '添加' });
  expect(screen.queryByRole('button', { name: '退出群聊' })).toBeNull();
});

test('a new name is sent once the field is left, and a refused one stays to be corrected', async () => {
  const { id, close } = await openNew();
  const rename = async (value: string, key = 'Enter') => {
    await press('Tour');
    const field = screen.getByRole('textbox', { name: '群名称' });
    fireEvent.change(field, { target: { value } });
    await act(async () => fireEvent.keyDown(field, { key }));
  };
  await rename('Trip', 'Escape');
  await rename('Tour');
  expect(await platform.control.calls('PUT /rest/v1/channel/{id}/name')).toHaveLength(0);
  await platform.control.misbehave('PUT /rest/v1/channel/{id}/name', { status: 500, times: 1 });
  await rename('Journey');
  await screen.findByText('群名称修改失败');
  await press('Tour');
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: '群名称' });
  expect(field.value).toBe('Journey');
  fireEvent.keyDown(field, { key: 'Escape' });
  await rename('Trip');
  await screen.findByRole('button', { name: 'Trip' });
  expect(await ChannelApi.findById(id)).toMatchObject({ name: 'Trip' });
  const saved = memoryPage.sent.findLast(({ name }) => name === 'dbManager.changeChannel');
  expect(saved?.data).toEqual({ id, change: { name: 'Trip', title: 'Trip' } }); // others may have changed the rest
  expect(close).not.toHaveBeenCalled();
});

test('Escape leads back page by page, and the keyboard to where it was', async () => {
  const { close } = await openNew();
  const focused = () => document.activeElement?.textContent;
  const goBack = () => act(async () => fireEvent.keyDown(document.activeElement as Element, { key: 'Escape' }));
  await press('群管理');
  await press('管理员');
  expect(focused()).toBe('管理员');
  await goBack();
  expect([focused(), screen.getByRole('region').getAttribute('aria-label')]).toEqual(['管理员', '群管理']);
  await goBack();
  expect([focused(), screen.queryByRole('region')]).toEqual(['群管理', null]);
  await press(/^群公告/);
  await goBack();
  expect(focused()).toMatch(/^群公告/);
  expect(close).not.toHaveBeenCalled();
  await goBack();
  expect(close).toHaveBeenCalledOnce();
});

test('an announcement is told once, and isn’t lost by a slip', async () => {
  const { id, close } = await openNew();
  await platform.control.misbehave('GET /rest/channel/announcement', { status: 500, times: 1 });
  await act(async () => RootStore.dispatch(loadGroupNotice()));
  const write = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } });
  const finish = () => screen.getByRole<HTMLButtonElement>('button', { name: '完成' });
  await press(/群公告/);
  await press('重试'); // the announcement couldn't be loaded, which doesn't mean that there is none
  await press('编辑');
  expect(finish().disabled).toBe(true);
  write('x'.repeat(5000));
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toHaveLength(4996);
  await screen.findByText('字数已达到上限');
  write('At nine <b>sharp</b>');
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Escape' });
  await answer('继续编辑');
  await platform.control.misbehave('PUT /rest/channel/announcement', { status: 500, times: 1 });
  await press('完成');
  await answer('发布');
  await screen.findByText('群公告发布失败');
  await answer('发布');
  await press(/At nine <b>sharp<\/b>/);
  const told = async () => (await platform.control.messages(id)).filter(({ content }) => content.messageType);
  await expect.poll(told).toMatchObject([{ content: { messageType: 'text/announce', text: 'At nine <b>sharp</b>' } }]);

  await press('编辑');
  write('');
  await press('完成');
  await answer('确定');
  await screen.findByText('发布后会通知全部群成员');
  expect(await told()).toHaveLength(1);
  expect((await ChannelApi.getGroupNotice(id)).detail?.announcement).toBe('');
  expect(close).not.toHaveBeenCalled();
});

test('a group that was ended goes from the list, and the question stays where the server refuses', async () => {
  await openNew();
  await press('解散群聊');
  await platform.control.misbehave('DELETE /rest/v1/channel/{id}', { status: 500, times: 1 });
  await answer('确定');
  await screen.findByText('出错了，请稍后重试');
  expect(RootStore.getState().chat.channelList).toHaveLength(1);
  await answer('确定');
  await expect.poll(() => RootStore.getState().chat).toMatchObject({ channelList: [], activeChannel: null });
});

import { afterAll, beforeAll, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelListItem, Message } from '../../../shared/records';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { MessageApi } from '../../services/messages';
import { ChannelApi } from '../../services/servers';
import { signIn } from '../../services/session/signIn.fixture';
import { RootStore, type Work } from '..';
import { hideChannel, muteChannel, stickChannel } from './channelActions';
import * as actions from './groupActions';

let platform: Platform;
let [me, ann, ben, cat] = [] as string[];
beforeAll(async () => {
  platform = await startPlatformForPage();
  await signIn(platform.accounts[0]);
  [me, ann, ben, cat] = platform.accounts.map(({ id }) => id);
  memoryPage.answer('dbQuery', () => []);
});
afterAll(() => platform.close());

const loseAnswer = (endpoint: string) => platform.control.misbehave(endpoint, { isCut: true, times: 1 });
const countCalls = async (endpoint: string) => (await platform.control.calls(endpoint)).length;
/** A group of mine with Ann, who leads it too, and Ben. */
async function makeGroup() {
  const { id } = await ChannelApi.createChannel({ members: [me, ann, ben], name: 'Tour' });
  await ChannelApi.addAdministrator(id, [ann]);
  return { id, type: 'GROUP' } as ChannelListItem;
}

test.each<[string, (group: ChannelListItem) => Work<Promise<boolean>>, (() => object)?]>([
  ['PUT /rest/v1/channel/{id}/name', group => actions.renameChannel(group, 'Sea'), () => ({ name: 'Sea' })],
  [
    'PUT /rest/channel/group/{id}/control',
    group => actions.changeInvitePermission(group, true),
    () => ({ control: { onlyAdminInviteNewMember: true } }),
  ],
  ['POST /rest/channel/group/{id}/chat/silent', group => actions.silenceGroup(group, true), () => ({ silent: true })],
  [
    'POST /rest/v1/channel/group/{id}/member',
    group => actions.addGroupMember(group, [cat]),
    () => ({ members: [me, ann, ben, cat] }),
  ],
  [
    'DELETE /rest/v1/channel/group/{id}/member',
    group => actions.deleteGroupMember(group, [ben]),
    () => ({ members: [me, ann] }),
  ],
  [
    'PUT /rest/channel/group/{id}/admin',
    group => actions.addAdministrator(group, [ben]),
    () => ({ administrators: [ann, ben] }),
  ],
  [
    'DELETE /rest/channel/group/{id}/admin',
    group => actions.deleteAdministrator(group, [ann]),
    () => ({ administrators: [] }),
  ],
  ['POST /rest/channel/group/owner/transfer', group => actions.transferGroup(group, ann), () => ({ owner: ann })],
  ['DELETE /rest/v1/channel/{id}', ({ id }) => actions.dismissChannel(id)],
])('a group is changed, and once, when the answer to %s is lost', async (endpoint, act, after) => {
  const group = await makeGroup();
  const before = await countCalls(endpoint);
  await loseAnswer(endpoint);
  expect(await RootStore.dispatch(act(group))).toBe(true);
  expect(await countCalls(endpoint)).toBe(before + 1);
  const now = ChannelApi.findById(group.id);
  if (after) expect(await now).toMatchObject(after());
  else await expect(now).rejects.toThrow();
});

test('a group stays while nobody can say whether it is gone', async () => {
  const { id } = await makeGroup();
  await platform.control.misbehave('DELETE /rest/v1/channel/{id}', { status: 502, times: 1 });
  await platform.control.misbehave('GET /rest/v1/channel/{id}', { status: 200, body: { errCode: 500 }, times: 1 });
  expect(await RootStore.dispatch(actions.dismissChannel(id))).toBe(false);
  expect(await ChannelApi.findById(id)).toMatchObject({ name: 'Tour' });
});

test('what does no harm twice is simply asked for again', async () => {
  const group = await makeGroup();
  await loseAnswer('PUT /rest/v1/channel/{id}/dnd');
  expect(await RootStore.dispatch(muteChannel(group, true))).toBe(true);
  expect(await countCalls('PUT /rest/v1/channel/{id}/dnd')).toBe(2);
});

test.each([
  ['focus', (channel: ChannelListItem) => stickChannel(channel, true), { stick: true }],
  ['dnd', (channel: ChannelListItem) => muteChannel(channel, true), { dnd: true }],
  ['visuality', hideChannel, { hide: true }],
])('what the server has done counts, though all answers to PUT …/%s are lost', async (setting, act, after) => {
  const group = await makeGroup();
  await platform.control.misbehave(`PUT /rest/v1/channel/{id}/${setting}`, { isCut: true, times: 2 });
  await RootStore.dispatch<Promise<unknown>>(act(group));
  const saved = memoryPage.sent.findLast(({ name }) => name === 'dbManager.changeChannel');
  expect(saved?.data).toEqual({ id: group.id, change: after });
});

test('a favorite whose answers are lost is kept once, and goes', async () => {
  const message = { id: 'm1', type: 'text/plain', channel: 'c1', content: { text: 'hi' }, from: { user: me } };
  const before = await MessageApi.getFavorites();
  await loseAnswer('POST /rest/favorite');
  await MessageApi.addMessage('c1', 'Tour', message as Message);
  const [{ id, source }, ...others] = await MessageApi.getFavorites();
  expect([source, others]).toEqual(['channel_message://c1/m1', before]);
  await loseAnswer('DELETE /rest/favorite/{id}');
  await MessageApi.deleteFavorite(id);
  expect(await MessageApi.getFavorites()).toEqual(before);
});

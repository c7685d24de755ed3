import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { signIn } from '../session/signIn.fixture';
import { AppCenterApi, ChannelApi, UserDirectoryApi, VolumeApi } from '.';

// The platform refuses what the real servers wouldn't take: a wrong path, a missing field, a right that isn't there.
describe.each([{ isUnkind: false }, { isUnkind: true }])('beside servers with %j', ({ isUnkind }) => {
  let platform: Platform;
  beforeAll(async () => {
    platform = await startPlatformForPage({ isUnkind });
    await signIn(platform.accounts[0]);
  });
  afterAll(() => platform.close());

  test('a group lives through all that its owner can do to it', async () => {
    const [me, ann, ben, cat] = platform.accounts.map(({ id }) => id);
    const { id } = await ChannelApi.createChannel({ members: [me, ann], name: 'Tour' });
    await ChannelApi.addGroupMembers(id, [ben, cat]);
    await ChannelApi.deleteGroupMembers(id, [cat]);
    await ChannelApi.changeGroupName(id, 'Tour & 50% more?');
    await ChannelApi.addAdministrator(id, [ann, ben]);
    await ChannelApi.deleteAdministrator(id, [ben]);
    await ChannelApi.adminsInviteMembersOnly(id);
    await ChannelApi.silenceGroup(id, true);
    await ChannelApi.saveGroupNotice(id, 'At nine');
    await ChannelApi.focusChannel(id);
    await ChannelApi.muteChannel(id);
    await ChannelApi.hideChannel(id);
    expect(await ChannelApi.findById(id)).toMatchObject({
      ...{ name: 'Tour & 50% more?', members: [me, ann, ben], administrators: [ann], owner: me },
      ...{ stick: true, dnd: true, hide: true, silent: true, control: { onlyAdminInviteNewMember: true } },
    });
    expect((await ChannelApi.getGroupNotice(id)).detail).toMatchObject({ announcement: 'At nine' });

    await ChannelApi.transferGroup(id, ann);
    await expect(ChannelApi.deleteChannel(id)).rejects.toMatchObject({ status: isUnkind ? 200 : 403 });
    await ChannelApi.quitGroupChannel(id);
    await expect(ChannelApi.findById(id)).rejects.toMatchObject({ status: isUnkind ? 200 : 404 });
  });

  test('files, service accounts, people and apps are found where their servers keep them', async () => {
    const [me, ann] = platform.accounts.map(({ id }) => id);
    const direct = await ChannelApi.createChannel({ mate: ann });
    expect(direct.type).toBe('DIRECT');
    const { media } = await platform.control.addFile(direct.id, 'a b&c?.png');
    const shared = await ChannelApi.shareToChannel(direct.id, direct.id, 'image', media);
    expect(shared).toEqual({ path: expect.stringMatching(/a b&c\?\.png$/) });
    // Some client has cut a name off within a character.
    const { media: broken } = await platform.control.addFile(direct.id, 'a\ufffd.png');
    const cutOff = broken.replace('\ufffd', '\ud83d');
    expect(await ChannelApi.shareToChannel(direct.id, direct.id, 'image', cutOff)).toHaveProperty('path');
    expect(ChannelApi.requestVideoUrl('c/1', 'a&b')).toMatch(/\/c%2F1\/file\/request\?path=a%26b&inlineContent=true$/);
    expect(await ChannelApi.getUserDeviceOnlineStatus([me, ann])).toMatchObject([{ userId: me }, { userId: ann }]);
    expect(await ChannelApi.getChatConfiguration()).toHaveProperty('profiles.0.name', 'groupChannelMemberLimit');

    const [service] = await ChannelApi.getAllServiceAccounts();
    await ChannelApi.unfollowService(service);
    expect(await ChannelApi.getFollowedServiceAccounts()).not.toContainEqual(
      expect.objectContaining({ id: service.id }),
    );
    await ChannelApi.followService(service);
    const [found] = await ChannelApi.searchServiceAccounts(service.name);
    expect(found).toMatchObject({ id: service.id, currentUserSubscribed: true });
    expect(await ChannelApi.searchServiceAccounts('?/')).toEqual([]);

    const [{ id, avatar = '' }] = await UserDirectoryApi.getAllBotProfiles();
    expect(id).toMatch(/^BOT/);
    expect(UserDirectoryApi.getBotPicture(avatar)).toBe(`${platform.addresses['storage/12']}/res/stream/${avatar}`);

    const { categories = [] } = await AppCenterApi.getAppCenterData();
    const app = categories[0].appList?.[0];
    await AppCenterApi.updateCommonAppList([{ appID: app?.id ?? '' }]);
    expect(await AppCenterApi.getCommonAppList()).toMatchObject([{ value: [{ appID: app?.id }] }]);
    expect(await AppCenterApi.getSSOUrl(app?.id ?? '')).toHaveProperty('uri');
    expect(await AppCenterApi.getApplicationBadge()).toHaveProperty(['com.norvale.tilo.app-store']);
  });

  test('what the server refuses fails, and says why', async () => {
    const favorite = { type: 'CHANNEL_MESSAGE', source: 'channel_message://1/2', content: '{}' } as const;
    await ChannelApi.addFavorite(favorite);
    await platform.control.misbehave('POST /rest/favorite', {
      status: 200,
      body: { result: 'FAILURE', code: 'FavoriteMaxLimitExceeded' },
    });
    await expect(ChannelApi.addFavorite(favorite)).rejects.toMatchObject({ code: 'FavoriteMaxLimitExceeded' });
    const [{ id }] = await ChannelApi.getFavorites();
    await platform.control.misbehave('DELETE /rest/favorite/{id}', { status: 200 });
    await expect(ChannelApi.deleteFavorite(id)).rejects.toThrow();
    await expect(ChannelApi.changeGroupName('nowhere', 'Tour')).rejects.toThrow();
    // With status 200: a proxy's page for signing in, after which nobody knows, and two ways to refuse.
    for (const [body, isUnanswered] of [
      ['\n<!doctype html><title>Wi-Fi</title>', true],
      [{ errCode: 500 }, false],
      [{ success: false }, false],
    ] as const) {
      await platform.control.misbehave('PUT /rest/v1/channel/{id}/name', { status: 200, body, times: 1 });
      await expect(ChannelApi.changeGroupName('c1', 'Tour')).rejects.toMatchObject({ isUnanswered });
    }
    await expect(ChannelApi.silenceGroup('nowhere', true)).rejects.toThrow();
    await platform.control.misbehave('GET /api/sys/v6.0/config/array', { status: 204 });
    await expect(AppCenterApi.getCommonAppList()).rejects.toThrow("it isn't whole");
    await platform.control.behave();

    // The drive's failures are reported by the address, without the path that may say what the user works on.
    await expect(VolumeApi.getVolumeFolderOrFile('nowhere', '/plan')).rejects.toThrow();
    const reports = () => platform.control.calls('POST /tessalyexception');
    const errorUrl = expect.stringMatching(/^http.*\/volume\/nowhere\/file$/);
    await expect.poll(reports).toMatchObject([{ body: { errorData: [{ errorUrl }] } }]);
  });

  test('nothing is done, found or empty where a server answers with an error and status 200', async () => {
    const { requestVideoUrl: _video, ...channels } = ChannelApi;
    const { getUserProfileDetail, getAllBotProfiles } = UserDirectoryApi;
    const all = { ...channels, ...VolumeApi, ...AppCenterApi, getUserProfileDetail, getAllBotProfiles };
    const some = Object.assign(['1'], { id: '1', mate: '1' }) as never; // passes for each kind of value
    await platform.control.misbehave('*', { status: 200, body: { errCode: 500 } });
    const believing = Object.entries(all).map(([name, call]) =>
      (call as (...values: never[]) => Promise<unknown>)(some, some, some, some).then(
        () => name,
        () => [],
      ),
    );
    expect((await Promise.all(believing)).flat()).toEqual([]);
    await platform.control.behave();
  });

  test.each([{ status: 204 }, { status: 200, body: '' }, { status: 200, body: 'null' }])(
    'there is nothing where a server says so by %j, but not where it says something else',
    async fault => {
      const calls = [
        () => ChannelApi.getGroupNotice('c1'),
        ChannelApi.getFavorites,
        ChannelApi.getAllServiceAccounts,
        () => VolumeApi.getVolumeGroups('v1'),
      ];
      await platform.control.misbehave('*', fault);
      expect(await Promise.all(calls.map(call => call()))).toEqual([{}, [], [], []]);
      await platform.control.misbehave('*', { status: 200, body: 'busy' });
      const failed = await Promise.allSettled(calls.map(call => call()));
      expect(failed.map(({ status }) => status)).toEqual(calls.map(() => 'rejected'));
      await platform.control.behave();
    },
  );

  test('what lies in a folder of the drive has a name and an owner', async () => {
    const [{ id: me }] = platform.accounts;
    const { 部门资料: disk } = await platform.control.volumes(me);
    const { children } = await VolumeApi.getVolumeFolderOrFile(disk, '/');
    expect(children).not.toEqual([]);
    expect(children?.every(({ name, owner }) => name && typeof owner === 'string')).toBe(true);
  });
});

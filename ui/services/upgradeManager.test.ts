import { afterAll, beforeAll, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { signIn } from './session/signIn.fixture';
import { UpgradeManager } from './upgradeManager';

const CHECK = 'POST /api/sys/v3.0/upgrade/checkVersion';

let platform: Platform;
beforeAll(async () => void (platform = await startPlatformForPage()));
afterAll(() => platform.close());

const feeds = () => memoryPage.sent.filter(({ name }) => name === 'setFeedURL').map(({ data }) => data);

test('the version check tells which build runs here, and the updater where its successor lies', async () => {
  expect(await UpgradeManager.checkVersion()).toBeUndefined();
  await signIn(platform.accounts[0]);

  expect(await UpgradeManager.checkVersion()).toMatchObject({ statusCode: 0 });
  expect([UpgradeManager.serverVersion, UpgradeManager.changelog, feeds()]).toEqual(['3.5.0', null, []]);

  const version = {
    statusCode: 1,
    latestVersion: '3.6.0',
    changelog: 'faster',
    upgradeUrl: 'https://updates.example/',
  };
  await platform.control.offerVersion(version);
  for (const [system, arch, clientType, feed] of [
    ['darwin', 'arm64', 'tessaly_pc_mac_arm64', 'mac_arm64'],
    ['darwin', 'x64', 'tessaly_pc_mac', 'mac_x64'],
    ['linux', 'arm64', 'tessaly_pc_linux_arm64', 'linux_arm64'],
    ['win32', 'arm64', 'tessaly_pc_x86', 'win_arm64'],
    ['win32', 'x64', 'tessaly_pc', 'win_x64'],
    ['linux', 'x64', 'tessaly_pc_linux_x64', 'linux_x64'],
  ]) {
    Object.assign(memoryPage.page.facts, { platform: system, arch });
    expect(await UpgradeManager.checkVersion('en-US')).toMatchObject(version);
    const [call] = (await platform.control.calls(CHECK)).slice(-1);
    expect(call.body).toEqual({ clientType, clientVersion: '3.5.0' });
    expect(feeds().at(-1)).toEqual({ url: `https://updates.example/${feed}/` });
  }
  await platform.control.offerVersion({ ...version, upgradeUrl: 'https://updates.example' });
  await UpgradeManager.checkVersion();
  expect(feeds().at(-1)).toEqual({ url: 'https://updates.example/linux_x64/' });
  expect(UpgradeManager).toMatchObject({ serverVersion: '3.6.0', changelog: 'faster', upgradeType: 1 });

  expect(await UpgradeManager.joinExperiencePlanRequest(1)).toBe(true);
  expect(await UpgradeManager.checkJoinExperiencePlanRequest()).toEqual({ state: 1 });
});

test('only the latest listener hears of the updater', () => {
  const heard: string[] = [];
  UpgradeManager.listen(({ state }) => heard.push(`old ${state}`));
  UpgradeManager.listen(({ state }) => heard.push(state));
  memoryPage.emit('updateState', { state: 'UPDATE_DOWNLOADING_12.50' });
  expect([heard, UpgradeManager.lastState]).toEqual([['UPDATE_DOWNLOADING_12.50'], 'UPDATE_DOWNLOADING_12.50']);
});

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { openDialogs } from '../services/dialogs';
import { followEnterprise, getCurrentEnterprise, setMyLocalTenantConfig } from '../services/session';
import { signIn } from '../services/session/signIn.fixture';
import { UpgradeManager } from '../services/upgradeManager';
import '../settings'; // ready when the dialog is opened, however busy the machine is
import { Surroundings } from '../widgets/Surroundings';
import { DialogLayer } from './dialogs';
import { useUpdateOffer } from './useUpdateOffer';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage({ people: 10 });
  await signIn(platform.accounts[0]);
});
afterAll(() => platform.close());
beforeEach(() => void (memoryPage.sent.length = 0));
afterEach(() => {
  cleanup();
  openDialogs.set([]);
});

function Frame({ enterprise = getCurrentEnterprise() }) {
  useUpdateOffer(enterprise);
  return <DialogLayer />;
}
const offer = (statusCode: number) =>
  platform.control.offerVersion({
    statusCode,
    latestVersion: '3.6.0',
    changelog: 'faster\r\n  \n\nsafer',
    upgradeUrl: 'https://updates.example/',
  });
const ESCAPE = { key: 'Escape', keyCode: 27 };
const show = () => render(<Frame />, { wrapper: Surroundings });
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const buttons = () => screen.getAllByRole('button').map(({ textContent }) => textContent);
const report = (state: string, message?: string) => act(() => memoryPage.emit('updateState', { state, message }));
const CHECK = 'POST /api/sys/v3.0/upgrade/checkVersion';
const checks = async () => (await platform.control.calls(CHECK)).length;
const told = (name: string) => memoryPage.sent.filter(message => message.name === name).length;

test('a version that may wait is put off for a day, whenever the user comes back', async () => {
  await offer(1);
  const { unmount } = show();
  await screen.findByText('新版本 3.6.0 可以更新');
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual(['faster', 'safer']);
  press('下次提醒');
  expect(openDialogs.get()).toEqual([]);
  const before = await checks();
  act(() => memoryPage.emit('mainWindowBack'));
  unmount();
  show();
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(await checks()).toBe(before);
  setMyLocalTenantConfig('modalLastShowTime', Date.now() - 25 * 3600_000);
  act(() => memoryPage.emit('mainWindowBack'));
  await screen.findByText('新版本 3.6.0 可以更新');
  fireEvent.keyDown(screen.getByRole('dialog'), ESCAPE);
  expect(openDialogs.get()).toEqual([]);
  setMyLocalTenantConfig('modalLastShowTime', 0);
});

test('a version that may not wait offers its download alone, and its failure keeps nobody from the window', async () => {
  await offer(2);
  show();
  await screen.findByText('新版本 3.6.0 可以更新');
  expect(buttons()).toEqual(['立即更新']);
  fireEvent.keyDown(screen.getByRole('dialog'), ESCAPE);
  press('立即更新');
  report('UPDATE_DOWNLOADING_45.67');
  expect(screen.getByText('已下载 45.67 %，请勿关闭窗口')).toBeTruthy();
  report('UPDATE_ERROR', 'damaged');
  expect(screen.getByText('下载的文件不完整或已损坏，未安装。')).toBeTruthy();
  press('重试');
  expect(told('startDownload')).toBe(2);
  report('UPDATE_DOWNLOADED');
  press('稍后');
  expect([told('close'), openDialogs.get().length]).toEqual([1, 1]); // the dialog stays open in the hidden window
  press('安装并重启');
  expect(told('quitAndInstall')).toBe(1);
  report('UPDATE_ERROR', 'the feed answers 404');
  press('稍后');
  expect([told('close'), openDialogs.get().length]).toEqual([1, 0]);
  act(() => memoryPage.emit('mainWindowBack'));
  await screen.findByText('新版本 3.6.0 可以更新');
  press('立即更新');
  report('UPDATE_NOT_AVAILABLE');
  press('好的');
  expect(openDialogs.get()).toEqual([]);
});

test('a version that didn’t start here is not offered again', async () => {
  await offer(2);
  memoryPage.answer('failedVersions', () => ['3.6.0']);
  const before = await checks();
  show();
  await waitFor(async () => expect(await checks()).toBe(before + 1));
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(openDialogs.get()).toEqual([]);
  memoryPage.answer('failedVersions', () => []);
});

test('a version that the settings are fetching is not offered above them', async () => {
  await offer(1);
  UpgradeManager.lastState = 'UPDATE_DOWNLOADING_4.11';
  const before = await checks();
  show();
  await new Promise(resolve => setTimeout(resolve, 100));
  expect([await checks(), openDialogs.get()]).toEqual([before, []]);
  UpgradeManager.lastState = 'UPDATE_ERROR';
  act(() => memoryPage.emit('mainWindowBack'));
  await screen.findByText('新版本 3.6.0 可以更新');
  UpgradeManager.lastState = '';
});

test('the question waits while somebody types', async () => {
  await offer(2);
  show();
  const press = () => fireEvent.keyDown(document.body, { key: 'a' });
  press();
  const type = setInterval(press, 100);
  await new Promise(resolve => setTimeout(resolve, 1500));
  expect(openDialogs.get()).toEqual([]);
  clearInterval(type);
  await waitFor(() => expect(openDialogs.get()).toHaveLength(1));
});

test('a version is offered though the user has left the enterprise that was asked first', async () => {
  await offer(2);
  await platform.control.misbehave(CHECK, { delayMs: 300, times: 1 });
  const before = await checks();
  const { rerender } = show();
  await waitFor(async () => expect(await checks()).toBe(before + 1));
  localStorage.setItem('currentEnterprise', platform.accounts[0].enterprises[1].id);
  act(followEnterprise);
  rerender(<Frame />);
  await screen.findByText('新版本 3.6.0 可以更新');
});

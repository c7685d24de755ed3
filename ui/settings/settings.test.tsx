import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { openDialogs } from '../services/dialogs';
import { alerts, toasts } from '../services/notices';
import { getMyLocalTenantConfig, setMyLocalTenantConfig } from '../services/session';
import { signIn } from '../services/session/signIn.fixture';
import { ShortcutKeyManager } from '../services/shortcutKeys';
import { UpgradeManager } from '../services/upgradeManager';
import { RootStore } from '../store';
import { initLoggedInUserProfileDetail } from '../store/contactsActions';
import { Surroundings } from '../widgets/Surroundings';
import { AppSettingPage, ContactUsModal, FeedbackModal } from '.';
import { findSection } from './useSections';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage({ people: 10 });
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterAll(() => platform.close());

beforeEach(async () => {
  const { login, password } = platform.accounts[0];
  await platform.control.behave();
  await platform.control.setAccount(login, { password });
  localStorage.clear();
  await signIn(platform.accounts[0]);
  await RootStore.dispatch(initLoggedInUserProfileDetail());
  ShortcutKeyManager.resetShortcutKeysDefault();
  memoryPage.sent.length = 0;
});
afterEach(() => {
  cleanup();
  toasts.hideAll();
  alerts.hideAll();
});

const show = (page: React.ReactNode) =>
  render(
    <Provider store={RootStore}>
      <Surroundings>{page}</Surroundings>
    </Provider>,
  );
const told = (name: string) => memoryPage.sent.filter(message => message.name === name).map(({ data }) => data);
const said = () => [...toasts.shown.get(), ...alerts.shown.get()].map(({ text }) => text);
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

test.each([
  ['down, past the first heading', [-50, 100, 400], false, 0, 0, -1],
  ['down, the second one begins', [-150, 0, 300], false, 0, 0, 1],
  ['down, never back from a chosen one', [-150, 0, 300], false, 0, 2, -1],
  ['up, less than half of it to be seen', [-130, 100, 400], true, 0, 2, -1],
  ['up, half of it to be seen', [-110, 110, 400], true, 0, 2, 0],
])('reading %s', (_, tops, isUp, top, selected, place) => {
  const boxes = tops.map((start, index) => ({ top: start, bottom: tops[index + 1] ?? start + 300 }));
  expect(findSection(boxes, top, isUp, selected)).toBe(place);
});

test('what is chosen takes effect at once and is kept for the user in this enterprise', async () => {
  setMyLocalTenantConfig('downloadDir', '/home/wei');
  memoryPage.answer('chooseFolder', () => '/data');
  show(<AppSettingPage />);
  fireEvent.click(screen.getByLabelText('曜石黑'));
  expect([document.documentElement.dataset.theme, localStorage.getItem('appTheme')]).toEqual(['dark', 'dark']);
  expect(told('changeTheme')).toEqual([{ appTheme: 'dark' }]);

  for (const label of ['闪烁提醒', '弹窗提醒', /^文件自动下载/]) fireEvent.click(screen.getByLabelText(label));
  press('更改存储路径');
  expect(await screen.findByText('/data')).toBeTruthy();
  expect(told('chooseFolder')).toMatchObject([{ folder: '/home/wei' }]);
  expect(getMyLocalTenantConfig()).toMatchObject({
    isFlashAlert: 'off',
    isPopUpAlert: 'off',
    fileAutomaticDownload: true,
    downloadDir: '/data',
  });

  fireEvent.mouseDown(screen.getByLabelText('显示语言'));
  fireEvent.click(await screen.findByText('English'));
  expect([localStorage.getItem('lang'), told('changeLocale')]).toEqual(['en-US', [{ lang: 'en-US' }]]);
});

test('a shortcut is what was pressed, unless another one of this or of any program has it', async () => {
  show(<AppSettingPage />);
  const type = (label: string, key: object) => {
    const field = screen.getByLabelText(label);
    fireEvent.focus(field);
    fireEvent.keyDown(field, key);
    fireEvent.keyUp(field, key);
  };
  type('搜索', { keyCode: 75, ctrlKey: true, shiftKey: true });
  type('搜索', { keyCode: 16, shiftKey: true });
  expect(screen.getByLabelText<HTMLInputElement>('搜索').value).toBe('Ctrl+Shift+K');
  fireEvent.blur(screen.getByLabelText('搜索'));
  expect(told('holdShortcuts')).toEqual([{ isHeld: true }, { isHeld: false }]);

  type('显示/隐藏Tessaly', { keyCode: 75, ctrlKey: true, shiftKey: true });
  expect([said(), told('registerShortcut').slice(2)]).toEqual([['该快捷键已被占用'], []]);
  type('显示/隐藏Tessaly', { keyCode: 65, shiftKey: true });
  type('截屏', { keyCode: 67, ctrlKey: true });
  const needed = '这些按键用于输入和编辑文字，请选择含 Ctrl 或 Alt 的其他快捷键';
  expect([said(), told('registerShortcut').slice(2)]).toEqual([[needed], []]);
  memoryPage.answer('registerShortcut', () => false);
  type('显示/隐藏Tessaly', { keyCode: 49, altKey: true });
  const isMarked = () => screen.getByLabelText('显示/隐藏Tessaly').getAttribute('aria-invalid');
  await waitFor(() => expect(isMarked()).toBe('true'));
  memoryPage.answer('registerShortcut', () => true);

  press('恢复默认设置');
  await waitFor(() => expect(isMarked()).toBeNull());
  expect(screen.getByLabelText<HTMLInputElement>('搜索').value).toBe('Ctrl+F');
  expect(screen.queryByRole('button', { name: '恢复默认设置' })).toBeNull();
});

test('a password is changed by who knows the old one, who then signs in anew', async () => {
  const { password } = platform.accounts[0];
  show(<AppSettingPage />);
  press('修改密码');
  const fill = (label: string, value: string) => {
    const field = screen.getByLabelText(label);
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value } });
    fireEvent.blur(field);
  };
  const old = screen.getByLabelText('请输入原密码');
  old.focus();
  fireEvent.keyDown(old, { key: 'Tab' });
  expect(document.activeElement).toBe(screen.getByLabelText('请输入新密码'));
  const faults = () => screen.queryAllByRole('alert').map(({ textContent }) => textContent);
  fill('请输入新密码', 'abcdefg1');
  expect(faults()).toEqual(['请输入原密码']);
  fill('请输入原密码', 'wrong');
  expect(faults()).toEqual([expect.stringMatching(/^密码长度须为8-16位/)]);
  fill('请输入新密码', 'abc_efg1');
  fill('请再次输入新密码', 'abc_efg2');
  expect(faults()).toEqual(['您两次输入的密码不一致，请重新输入']);
  fill('请再次输入新密码', 'abc_efg1');
  press('确定');
  await waitFor(() => expect(said()).toEqual(['原密码错误，请确认']));
  fill('请输入原密码', password);
  press('确定');
  await screen.findByText('密码修改成功，请使用新密码重新登录Tessaly');
  press('好的，重新登录');
  await waitFor(() => expect(told('signOut')).toHaveLength(1));
});

test('a newer version is offered, fetched with its progress, and installed', async () => {
  await platform.control.offerVersion({
    statusCode: 1,
    latestVersion: '3.6.0',
    changelog: '更快',
    upgradeUrl: 'https://u/',
  });
  const { unmount } = show(<AppSettingPage />);
  expect(await screen.findByText('发现新版本: 3.6.0')).toBeTruthy();
  expect(screen.getByText('更快')).toBeTruthy();
  press('立即更新');
  expect(told('startDownload')).toHaveLength(1);
  const report = (state: string) => act(() => memoryPage.emit('updateState', { state }));
  report('CHECKING_FOR_UPDATE');
  unmount(); // the user looks elsewhere meanwhile
  show(<AppSettingPage />);
  await screen.findByText('发现新版本: 3.6.0');
  expect(screen.getByRole('button', { name: '正在检查更新...' })).toBeTruthy();
  report('UPDATE_DOWNLOADING_42.17');
  expect(screen.getByRole('button', { name: '已下载... 42.17%' })).toHaveProperty('disabled', true);
  report('UPDATE_ERROR');
  expect(said()).toEqual(['版本更新出错']);
  press('立即更新');
  report('UPDATE_DOWNLOADED');
  press('重启安装');
  expect(told('quitAndInstall')).toHaveLength(1);
  UpgradeManager.lastState = '';
  await platform.control.offerVersion();
});

test('a version that didn’t start here isn’t offered, and whoever asks hears why', async () => {
  memoryPage.answer('failedVersions', () => ['3.6.0']);
  await platform.control.offerVersion({ statusCode: 1, latestVersion: '3.6.0', changelog: '更快', upgradeUrl: '' });
  show(<AppSettingPage />);
  press('检查更新');
  await waitFor(() => expect(said()).toEqual([expect.stringContaining('无法启动')]));
  expect([screen.queryByText(/3\.6\.0/), screen.queryByText('更快')]).toEqual([null, null]);
  memoryPage.answer('failedVersions', () => []);
  await platform.control.offerVersion();
});

test('a version that the user has looked at in its own window isn’t offered in the main window as well', async () => {
  show(<AppSettingPage />);
  await screen.findByRole('button', { name: '检查更新' });
  await platform.control.offerVersion({ statusCode: 1, latestVersion: '3.6.0', changelog: '', upgradeUrl: '' });
  press('检查更新');
  await waitFor(() => expect(told('showUpgradeWindow')).toHaveLength(1));
  expect(getMyLocalTenantConfig().modalLastShowTime).toBeGreaterThan(Date.now() - 60_000);
  await platform.control.offerVersion();
});

test('whoever can’t join the early versions sees it', async () => {
  show(<AppSettingPage />);
  const box = screen.getByLabelText<HTMLInputElement>(/^加入用户体验计划/);
  const JOIN = 'GET /api/sys/v3.0/upgrade/joinExperiencePlanPC';
  await platform.control.misbehave(JOIN, { status: 500, times: 1 });
  fireEvent.click(box);
  expect(box.checked).toBe(true);
  await waitFor(() => expect([box.checked, said()]).toEqual([false, ['请求失败']]));
});

test.each([
  ['web缓存', [{ type: 'web' }], ['web缓存清除成功']],
  ['全部缓存', [], []], // which would end the program, and with it what a hosted page hasn't saved
])('%s is cleared once the user agrees to all that goes with it', async (name, sent, says) => {
  memoryPage.answer('cleanCache', () => undefined);
  memoryPage.answer('leaveViews', () => false);
  show(<AppSettingPage />);
  press(`清除${name}`);
  expect(told('cleanCache')).toEqual([]);
  const [question] = openDialogs.get();
  expect(question.input).toMatchObject({ title: `确定清除${name}？` });
  await act(() => (question.input as { work(): Promise<unknown> }).work());
  expect([told('cleanCache'), said()]).toEqual([sent, says]);
  question.close();
});

test('feedback needs words, and keeps them when it can’t be sent', async () => {
  const close = vi.fn();
  show(<FeedbackModal input={{}} close={close} />);
  for (let times = 0; times < 3; times++) press('提交');
  expect(said()).toEqual(['请输入您的意见或建议']);
  fireEvent.change(screen.getByRole('textbox', { name: '意见反馈' }), { target: { value: ' 更大的字 ' } });
  const FEEDBACK = 'POST /analytics/RestFulServiceForQuon.ashx';
  await platform.control.misbehave(FEEDBACK, { status: 500, times: 1 });
  press('提交');
  await waitFor(() => expect(said()).toEqual(['提交失败，请重试']));
  expect(close).not.toHaveBeenCalled();
  await waitFor(() => expect(document.querySelector('.ant-btn-loading')).toBeNull());
  press('提交');
  await waitFor(() => expect(close).toHaveBeenCalled());
  expect(said()).toEqual(['提交成功，感谢您的支持']);
});

test('contacts show below their heading, each where the enterprise shows it', async () => {
  const category = (category_name: string, category_display: unknown = '1', value?: object) => ({
    category_name,
    category_display,
    ...value,
  });
  const phone = [{ contact_name: '值班', contact_value: '010-1' }];
  const lists = {
    first: [
      ...[
        category('服务'),
        category('现场', '1', { category_value_str: '随时', category_value: phone }),
        category('团队', 1),
      ],
      ...[category('交流群'), category('联系方式', '0'), category('电话')],
    ],
    broken: [category('服务'), category('现场', '1', { category_value: 'none' })],
    holed: [category('服务'), category('现场', '1', { category_value: [null, ...phone, {}] }), null],
  };
  const CONTACTS = 'POST /api/sys/v3.0/config/contactServiceConfig';
  await platform.control.misbehave(CONTACTS, { status: 200, body: lists.first });
  const { unmount } = show(<ContactUsModal input={{}} close={() => {}} />);
  const dialog = await screen.findByRole('dialog');
  await waitFor(() => expect(dialog.textContent).toBe('联系我们服务现场随时值班 010-1交流群'));
  unmount();

  for (const body of [lists.broken, lists.holed]) {
    await platform.control.misbehave(CONTACTS, { status: 200, body });
    const { unmount } = show(<ContactUsModal input={{}} close={() => {}} />);
    await screen.findByText('现场');
    unmount();
  }
});

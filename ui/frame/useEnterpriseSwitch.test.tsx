import { act, renderHook, waitFor } from '@testing-library/react';
import type { PropsWithChildren } from 'react';
import { Provider } from 'react-redux';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { type TransferTask, transferApps } from '../../shared/records';
import { database } from '../services/database';
import { openDialogs } from '../services/dialogs';
import { beforeLeaving } from '../services/here';
import { toasts } from '../services/notices';
import { AuthorizationManager, setSession } from '../services/session';
import { UploadTask, uploadDownloadManager } from '../services/transfers';
import { RootStore } from '../store';
import { useEnterpriseSwitch } from './useEnterpriseSwitch';

const clusters = ['tilo', 'ravo.chat'].map(name => ({
  service_name: `com.norvale.${name}`,
  base_url: 'http://a.test',
}));
const [norvale, reedmere] = ['3', '4'].map(id => ({ id, name: `E${id}`, clusters }));
const wrapper = ({ children }: PropsWithChildren) => <Provider store={RootStore}>{children}</Provider>;

const deviceState = (state: number) =>
  memoryPage.answer('httpRequest', () => ({ status: 200, headers: {}, body: JSON.stringify({ state }) }));
const sent = (...names: string[]) =>
  memoryPage.sent.flatMap(({ name, about }) => (names.includes(name) ? [[name, about]] : []));
const task = (enterprise: string): TransferTask => ({
  ...UploadTask({ name: 'a', size: 1, type: '' }, transferApps.chat, { volume: 'c' }),
  enterprise,
});

beforeEach(async () => {
  const token = { access_token: 'Bearer a', refresh_token: 'r', creationDate: 0, expiresIn: 0 };
  const profile = { id: 7, enterprise: norvale, enterprises: [norvale, reedmere] };
  setSession({ token, profile, currentEnterprise: norvale.id });
  memoryPage.answer('dbQuery', () => []);
  memoryPage.answer('getTransfers', () => []);
  memoryPage.sent.length = 0;
});

test('what belongs to the enterprise that was left stays there, and everything begins anew', async () => {
  deviceState(1);
  const { result } = renderHook(useEnterpriseSwitch, { wrapper });
  RootStore.dispatch({ type: 'LOAD_STORED_CHANNELS', channelList: [{ id: 'c' }] as never });
  uploadDownloadManager.upload(task('3'));

  let handIn = () => {};
  const file = new Promise<void>(resolve => (handIn = resolve));
  void beforeLeaving(file.then(() => uploadDownloadManager.upload(task('3'))));
  let answerLate = (_: unknown) => {};
  memoryPage.answer('dbQuery', () => new Promise(resolve => (answerLate = resolve)));
  const heard: unknown[] = [];
  void database.query('findAllChannels').then(() => heard.push('late answer'));

  let change: Promise<void> | undefined;
  act(() => void (change = result.current.didSelectedEnterprise(reedmere)));
  await waitFor(() => expect(sent('httpRequest')).toHaveLength(1));
  expect(sent('changeEnterprise')).toEqual([]);
  handIn();
  await act(() => change as Promise<void>);
  answerLate([]);
  uploadDownloadManager.on('chat-upload-complete', ({ enterprise }) => heard.push(enterprise));
  for (const enterprise of ['3', '4']) memoryPage.emit('transferChanged', { ...task(enterprise), state: 'finish' });
  await act(async () => {});

  expect(sent('startTransfer', 'changeEnterprise', 'getTransfers')).toEqual([
    ['startTransfer', '3'],
    ['startTransfer', '3'],
    ['changeEnterprise', undefined],
    ['getTransfers', '4'],
  ]);
  expect(heard).toEqual(['4']);
  expect(uploadDownloadManager.tasks.get().map(({ enterprise }) => enterprise)).toEqual(['4']);
  expect(RootStore.getState().chat.channelList).toEqual([]);
});

test('a file whose drive has stopped answering is given up, and holds its sender for a minute at most', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  deviceState(1);
  const { result } = renderHook(useEnterpriseSwitch, { wrapper });
  void beforeLeaving(new Promise(() => {}));
  await act(async () => {
    const change = result.current.didSelectedEnterprise(reedmere);
    await vi.advanceTimersByTimeAsync(60_000);
    await change;
  });
  expect(AuthorizationManager.currentEnterprise).toBe(reedmere.id);
  expect(toasts.shown.get()).toMatchObject([{ text: '发送失败，请稍后再试' }]);
});

test('where the machine may not be used, the page is back behind the question', async () => {
  deviceState(5);
  const { result } = renderHook(useEnterpriseSwitch, { wrapper });
  await act(() => result.current.didSelectedEnterprise(reedmere));
  expect(openDialogs.get()).toMatchObject([{ name: 'confirm', input: { confirmTitle: '退出登录' } }]);
  expect([result.current.isSwitching, AuthorizationManager.currentEnterprise]).toEqual([false, norvale.id]);
});

import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import type { TransferTask } from '../../shared/records';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { DialogLayer } from '../frame/dialogs';
import { MenuLayer } from '../frame/MenuLayer';
import { openDialog, openDialogs } from '../services/dialogs';
import { alerts, toasts } from '../services/notices';
import { setMyLocalTenantConfig } from '../services/session';
import { signIn } from '../services/session/signIn.fixture';
import { RootStore } from '../store';
import { followDriveUploads, loadVolumeFiles, refreshVolume } from '../store/driveActions';
import { privilegeToPermissions } from '../store/drivePermissions';
import { Surroundings } from '../widgets/Surroundings';
import { CloudDrivePage } from '.';
import { relocate } from './operations';

// In tests the widget library gives all its dialogs the same id, and can't tell which one is on top.
vi.stubEnv('NODE_ENV', 'development');

let platform: Platform;
let me: string;
let friend: string;
/** The ids of the volumes by name. */
let volumes: Record<string, string>;

beforeAll(async () => {
  platform = await startPlatformForPage({ people: 20 });
  [me, friend] = platform.accounts.map(({ id }) => id) as [string, string];
  await signIn(platform.accounts[0]);
  setMyLocalTenantConfig('enable_contacts', 1);
  setMyLocalTenantConfig('downloadDir', '/home/me');
  memoryPage.answer('dbQuery', request => {
    const { data } = request as { data: { uids?: string[] } };
    return data.uids?.map(id => ({ id, name: `No. ${id}` }));
  });
  volumes = await platform.control.volumes(me);
});
afterAll(() => platform.close());

let endFollowing: () => void;
beforeEach(async () => {
  RootStore.dispatch({ type: 'RESET' });
  RootStore.dispatch({ type: 'INIT_CONTACTS_SUCCESS', state: 'success' });
  endFollowing = RootStore.dispatch(followDriveUploads());
  render(
    <Provider store={RootStore}>
      <Surroundings>
        <CloudDrivePage isShow />
        <MenuLayer />
        <DialogLayer />
      </Surroundings>
    </Provider>,
  );
  await screen.findByText('一层');
});
afterEach(() => {
  cleanup();
  endFollowing();
  openDialogs.set([]);
  toasts.hideAll();
  alerts.hideAll();
});

const press = async (name: string | RegExp, place: HTMLElement = document.body) => {
  const button = await within(place).findByRole('button', { name });
  await act(async () => fireEvent.click(button));
};
const answer = async (name: string) => press(new RegExp(`${name}$`), (await screen.findAllByRole('dialog')).at(-1));
const choose = async (row: string, item: string) => {
  await press(`更多操作 ${row}`);
  await act(async () => fireEvent.click(screen.getByRole('menuitem', { name: item })));
};
const tick = (name: string) => fireEvent.click(screen.getByRole('checkbox', { name }));
const giveName = (name: string) => {
  const box = screen.getByRole('textbox', { name: '名称' });
  fireEvent.change(box, { target: { value: name } });
  // Pressing Enter twice still creates only one folder.
  for (const key of ['Enter', 'Enter']) fireEvent.keyDown(box, { key });
};
const openDisk = async (name: string) => {
  await press(/^共享网盘/);
  await press(name);
  await screen.findByText('说明.pdf');
};
const shown = () => [...document.querySelectorAll('.drive-rows .drive-name')].map(({ textContent }) => textContent);
/** The names from the store, because the list doesn't draw all its rows in tests. */
const names = () => RootStore.getState().drive.files.map(({ name }) => name);
const said = () => [...toasts.shown.get(), ...alerts.shown.get()].map(({ text }) => text);
const isEnabled = (name: string) => !screen.getByRole<HTMLButtonElement>('button', { name }).disabled;

/** What changes a drive. */
const CHANGES = [
  ...['POST /volume/', 'POST /volume/{id}/directory', 'PUT /volume/{id}/file/name'],
  ...['POST /volume/{id}/file/operation', 'DELETE /volume/{id}/file'],
];
test.each([
  { disk: '试验', one: '甲', other: '乙', isLost: false },
  { disk: '尝试', one: '丙', other: '丁', isLost: true },
])(
  'folders and files are named, copied, moved and deleted, and the list shows what the server made of it, answers lost: $isLost',
  async ({ disk, one, other, isLost }) => {
    if (isLost) for (const change of CHANGES) await platform.control.misbehave(change, { isCut: true });
    await press(/^共享网盘/);
    await press('新建共享网盘');
    fireEvent.change(await screen.findByLabelText('网盘名称：'), { target: { value: disk } });
    await answer('确定');
    await press(disk);
    for (const name of [one, other]) {
      await press('新建文件夹');
      giveName(name);
      await screen.findByRole('button', { name });
    }
    await choose(other, '重命名');
    giveName(` ${one} `);
    await waitFor(() => expect(names()).toEqual([one, `${one}(2)`]));

    tick('全选');
    await press('移动');
    fireEvent.click(await screen.findByText(disk, { selector: '.volume-tree-node' }));
    await answer('确定');
    await waitFor(() => expect(said()).toEqual(['不能复制到源文件所在目录']));
    await press('复制');
    fireEvent.click(await screen.findByText('个人网盘', { selector: '.volume-tree-node' }));
    await answer('确定');
    await waitFor(() => expect(said()).toEqual(['复制成功']));

    await press('删除');
    await answer('取消');
    expect(names()).toHaveLength(2);
    await press('删除');
    await answer('确定');
    await screen.findByText(/^这个文件夹是空的/);
    await press(/^个人网盘/);
    const copies = [one, `${one}(2)`];
    await waitFor(() => expect(names()).toEqual(expect.arrayContaining(copies)));
    const { volumeId = '' } = RootStore.getState().drive;
    for (const name of copies) await platform.control.changeDrive(me, volumeId, { remove: `/${name}` });
    await platform.control.behave();
  },
);

test.each([
  [' ', '名称不能为空'],
  ['a/b', '名称不能以'],
  [' .hidden', '名称不能以'],
])('nothing is called "%s"', async (name, reason) => {
  await press('新建文件夹');
  giveName(name);
  expect(said()).toEqual([expect.stringContaining(reason)]);
  expect(screen.getByRole('textbox', { name: '名称' })).toBeTruthy();
});

test('a new name keeps the ending, waits for the input method, and is given up by Escape alone', async () => {
  await choose('v3.5.1.final.txt', '重命名');
  const box = screen.getByRole<HTMLInputElement>('textbox', { name: '名称' });
  // The field isn't in the list, so it can't be scrolled out of view while everything else is disabled.
  expect(box.closest('[data-virtuoso-scroller]')).toBeNull();
  expect(box.value.slice(box.selectionStart ?? 0, box.selectionEnd ?? 0)).toBe('v3.5.1.final');
  fireEvent.change(box, { target: { value: '新' } });
  fireEvent.keyDown(box, { key: 'Enter', isComposing: true });
  expect(fireEvent.keyDown(box, { key: 'Escape' })).toBe(false); // so Escape doesn't close the window
  expect(shown()).toContain('v3.5.1.final.txt');
});

test.each([
  ['部门资料', true],
  ['公司制度', false],
  ['设计素材', true],
  ['外部资料', false],
])('on the disk %s one is offered what one may do', async (disk, canWrite) => {
  await openDisk(disk);
  expect(['上传文件', '新建文件夹'].map(isEnabled)).toEqual([canWrite, canWrite]);
  tick('说明.pdf');
  expect(['下载', '重命名', '移动', '复制', '删除'].map(isEnabled)).toEqual([true, ...Array(4).fill(canWrite)]);
  tick('资料');
  expect(['下载', '重命名'].map(isEnabled)).toEqual([false, false]);
});

test('a folder that one may not read stays closed', async () => {
  await openDisk('公司制度');
  const before = shown();
  await press('只进不出');
  expect(said()).toEqual(['抱歉，您没有查看此文件的权限']);
  expect(shown()).toEqual(before);
  const all = { canRead: true, canWrite: true };
  expect([3, 5, undefined, 7].map(privilegeToPermissions)).toEqual([all, all, all, all]);
  expect([0, 1, 2].map(privilegeToPermissions)).toMatchObject([
    { canRead: false },
    { canRead: false },
    { canWrite: true },
  ]);
});

test('nothing can be put into a folder that the server keeps closed', async () => {
  await platform.control.misbehave('GET /volume/{id}/file', { status: 403, times: 1 });
  await act(async () => RootStore.dispatch(loadVolumeFiles(volumes.部门资料)));
  expect(isEnabled('上传文件')).toBe(false);
  await press('刷新');
  await waitFor(() => expect(isEnabled('上传文件')).toBe(true));
});

test('who has no volume at all can still make a shared disk', async () => {
  act(() => {
    RootStore.dispatch({ type: 'RESET' });
    RootStore.dispatch({ type: 'LOAD_VOLUME_SUCCESS', volumes: [] });
    RootStore.dispatch({ type: 'LOAD_SHARED_DISKS' });
  });
  const catalog = within(screen.getByRole('navigation', { name: '网盘' }));
  expect(catalog.queryByRole('status')).toBeNull();
  expect(catalog.getByRole('button', { current: true }).textContent).toBe('共享网盘');
  expect(isEnabled('新建共享网盘')).toBe(true);
});

test('the folder that was asked for last is shown', async () => {
  const own = RootStore.getState().drive.volumeId ?? '';
  await platform.control.misbehave('GET /volume/{id}/file', { delayMs: 300, times: 1 });
  const late = RootStore.dispatch(loadVolumeFiles(own, '/项目 01'));
  await act(async () => RootStore.dispatch(loadVolumeFiles(own, '/一层')));
  await act(() => late);
  expect(names()).toEqual(['二层']);
});

test('what has gone up stands in its folder, also when that is being renamed in or loaded', async () => {
  const own = RootStore.getState().drive.volumeId ?? '';
  await press('一层');
  await choose('二层', '重命名');
  const finish = (name: string, metadata: object) => {
    const uploadInfo = { id: name, name, type: 'regular', lastUpdate: Date.now() };
    const task = { id: name, type: 'upload', app: 'com.norvale.ravo.cloud-drive', state: 'finish', file: { name } };
    act(() => memoryPage.emit('transferChanged', { ...task, metadata, uploadInfo }));
  };
  finish('a.txt', { volume: own, path: '/一层/a.txt' });
  finish('b.txt', { volume: own, path: '/b.txt' });
  finish('c.txt', { volume: volumes.部门资料, path: '/一层/c.txt' });
  expect(names()).toEqual(['a.txt', '二层']);
  giveName('三层');
  await screen.findByRole('button', { name: '三层' });

  await platform.control.misbehave('GET /volume/{id}/file', { delayMs: 300, times: 1, add: { children: [] } });
  const stale = RootStore.dispatch(loadVolumeFiles(own, '/一层'));
  finish('d.txt', { volume: own, path: '/一层/d.txt' });
  await act(() => stale);
  await waitFor(() => expect(names()).toEqual(['三层']));
});

test('coming back, the list is where one has left it', async () => {
  await press('项目 07');
  fireEvent.keyDown(document.body, { key: 'Enter' });
  await waitFor(() => expect(document.activeElement?.textContent).toMatch(/^这个文件夹是空的/));
  screen.getByRole('button', { name: '返回上一级' }).focus();
  await press('返回上一级');
  await waitFor(() => expect(document.activeElement?.textContent).toBe('项目 07'));
  expect(RootStore.getState().drive).toMatchObject({ navpath: '/', marked: '项目 07' });

  fireEvent.click(screen.getByRole('img', { name: '图标' }));
  await openDisk('公司制度');
  await press('返回上一级');
  await press('公司制度');
});

test('Shift ticks all from the last one on, and what is gone is ticked no more', async () => {
  tick('项目 12');
  fireEvent.click(screen.getByRole('checkbox', { name: '项目 10' }), { shiftKey: true });
  expect([...RootStore.getState().drive.fileSelections]).toHaveLength(3);
  const { files, volumeId = '' } = RootStore.getState().drive;
  expect(files.some(({ name }) => name === '项目 11')).toBe(true);
  await platform.control.changeDrive(me, volumeId, { remove: '/项目 11' });
  await act(async () => RootStore.dispatch(refreshVolume()));
  expect([...RootStore.getState().drive.fileSelections]).toHaveLength(2);
});

test('files go up where the list is, as many and as large as allowed', async () => {
  await press('项目 02');
  const { sent } = memoryPage;
  memoryPage.answer('expectFile', () => ({ address: 'data:,', path: '/tmp/x' }));
  const begun = () => sent.flatMap(({ name, data }) => (name === 'startTransfer' ? (data as TransferTask) : []));
  const drop = async (place: string, ...files: object[]) => {
    const dataTransfer = { types: ['Files'], files };
    const area = document.querySelector(place) as Element;
    fireEvent.dragOver(area, { dataTransfer });
    await act(async () => fireEvent.drop(area, { dataTransfer }));
  };
  vi.stubGlobal('fetch', async () => new Response());
  await drop('.drive-rows', ...Array(31).fill(new File([], 'x')));
  expect(said()).toEqual(['最多上传30个文件']);
  const large = Object.defineProperty(new File([], 'large'), 'size', { value: 524288001 });
  await drop('.drive-tools button', large, new File(['1'], 'a+b.txt'));
  await waitFor(() => expect(begun()).toHaveLength(1));
  expect(said()).toContain('上传文件大小不能超过500M');
  expect(begun()[0]).toMatchObject({ file: { name: 'a+b.txt' }, metadata: { path: '/项目 02/a+b.txt' } });

  const { volumeId = '', volumes: known } = RootStore.getState().drive;
  const used = known.find(({ id }) => id === volumeId)?.quota?.used ?? 0;
  await platform.control.changeDrive(me, volumeId, { total: used + 10 });
  await act(async () => RootStore.dispatch(refreshVolume()));
  await drop('.drive-tools button', new File(['less'], 'c.txt'), new File(['seven b'], 'b.txt'));
  await waitFor(() => expect(begun()).toHaveLength(2));
  expect(said()).toContain('网盘空间不足：“b.txt”大小为 7.00B，仅剩 6.00B');
  const copied = RootStore.dispatch(relocate('copy', [{ id: 'e', name: 'd.txt', type: 'regular', size: 11 }]));
  act(() =>
    openDialogs
      .get()
      .at(-1)
      ?.close({ volume: volumeId, path: '/' } as never),
  );
  await act(() => copied);
  expect(said()).toContain('网盘空间不足：“d.txt”大小为 11.00B，仅剩 10.00B');
  await platform.control.changeDrive(me, volumeId, { total: used * 2 }); // somebody has made room
  await drop('.drive-tools button', new File(['seven 1'], '1.txt'), new File(['seven 2'], '2.txt'));
  await waitFor(() => expect(begun()).toHaveLength(4));
  vi.unstubAllGlobals();
});

test('a copy that a server in trouble has refused isn’t there because of another file that comes meanwhile', async () => {
  const { control } = platform;
  const COPY = 'POST /volume/{id}/file/duplication';
  await control.misbehave(COPY, { status: 502, delayMs: 500, times: 1 });
  const { volumeId: volume = '' } = RootStore.getState().drive;
  const copied = RootStore.dispatch(relocate('copy', [{ id: 'e', name: 'a.txt', type: 'regular' }]));
  act(() =>
    openDialogs
      .get()
      .at(-1)
      ?.close({ volume, path: '/一层' } as never),
  );
  await waitFor(async () => expect(await control.calls(COPY)).toHaveLength(1));
  await control.changeDrive(me, volume, { add: '/一层/agenda.txt' });
  await act(() => copied);
  expect(said()).toContain('复制失败');
});

test('an empty folder of the tree is asked for again, and in one’s own volume every folder will do', async () => {
  const answered = openDialog('chooseDriveFolder', { operation: 'copy', hidden: [] });
  const node = (name: string) => screen.findByText(name, { selector: '.volume-tree-node' });
  const LIST = 'GET /volume/{id}/file';
  const open = async (name: string) => {
    const before = (await platform.control.calls(LIST)).length;
    await waitFor(async () => {
      fireEvent.doubleClick(await node(name)); // ignored while the tree still moves
      await act(() => new Promise(resolve => setTimeout(resolve, 50)));
      expect((await platform.control.calls(LIST)).length).toBeGreaterThan(before);
    });
  };
  await open('个人网盘');
  await open('项目 03');
  const brought = { id: 'e1', name: '带来的', type: 'directory', owner: friend, othersPrivilege: 4 };
  await platform.control.misbehave(LIST, { status: 200, body: { children: [brought] }, times: 1 });
  await open('项目 03');
  fireEvent.click(await node('带来的'));
  await answer('确定');
  const volume = RootStore.getState().drive.volumeId;
  expect(await answered).toEqual({ volume, path: '/项目 03/带来的' });
});

test('by keys one begins in the tree, and is told on which disk one may not write', async () => {
  const answered = openDialog('chooseDriveFolder', { operation: 'move', hidden: [] });
  const tree = await screen.findByRole('tree');
  await waitFor(() => expect(document.activeElement).toBe(tree));
  for (const disk of ['外部资料', '公司制度', '设计素材']) {
    const isThere = () => document.querySelector('.ant-tree-treenode-selected')?.textContent === disk;
    for (let steps = 0; !isThere() && steps < 10; steps++) fireEvent.keyDown(tree, { key: 'ArrowDown' });
    await answer('确定');
    if (disk !== '设计素材') await waitFor(() => expect(said()).toEqual(['抱歉，您没有移动文件到此目录的权限']));
    act(() => toasts.hideAll());
  }
  expect(await answered).toEqual({ volume: volumes.设计素材, path: '/' });
});

test('a group whose members can’t be had keeps nobody from the others, and isn’t changed', async () => {
  await press(/^共享网盘/);
  await platform.control.misbehave('GET /group/{id}/member', { status: 500, times: 1 });
  await choose('部门资料', '权限设置');
  await waitFor(() => expect(document.querySelector('.volume-permissions .state-mark')).toBeTruthy());
  const failed = document.querySelector('.volume-permissions button:has(.state-mark)') as HTMLElement;
  fireEvent.click(failed);
  expect(screen.getByRole('alert').textContent).toContain(failed.textContent);
  expect(screen.queryByRole('button', { name: '删除成员' })).toBeNull();
  fireEvent.click(document.querySelector('.volume-permissions button:not(:has(.state-mark))') as HTMLElement);
  screen.getByRole('button', { name: '删除成员' });
  await press(failed.textContent ?? '');
  await press('重试');
  await waitFor(() => expect(screen.queryByRole('alert')).toBeNull());
});

test('the owner of a disk decides who is in its groups, and hears when the server refuses', async () => {
  await press(/^共享网盘/);
  expect(screen.queryByRole('menuitem')).toBeNull();
  await choose('部门资料', '权限设置');
  await press('查看');
  await press('添加成员');
  const [, people] = openDialogs.get();
  expect(people).toMatchObject({ name: 'choosePeople' });
  await act(async () => people?.close([{ id: friend }] as never));
  await screen.findByText(`No. ${friend}`);

  await press('删除成员');
  await press(/删 ?除$/);
  expect(said()).toEqual([expect.stringContaining('请选择')]);
  tick(`No. ${friend}`);
  await platform.control.misbehave('DELETE /group/{id}/member', { status: 500, times: 1 });
  await press(/删 ?除$/);
  await waitFor(() => expect(said()).toEqual(['删除失败']));
  await waitFor(() => {
    // The button is disabled until the list is loaded again.
    const button = screen.queryByRole('button', { name: /删 ?除$/ });
    if (button) fireEvent.click(button);
    expect(screen.queryByText(`No. ${friend}`)).toBeNull();
  });
});

import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { AppCenterApi } from '../services/servers';
import { signIn } from '../services/session/signIn.fixture';
import { type LightApp, RootStore } from '.';
import { addCommonApp, initAllApps, removeCommonApp, sortCommonApp, updateBadgeWithData } from './appCenterActions';

const CATALOGUE = 'POST /api/mam/v3.1/quon_app/appCenterList';
const READ = 'GET /api/sys/v6.0/config/array';
const WRITE = 'POST /api/sys/v6.0/config/DeskSelectedFunctions';
const broken = { status: 500 };

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage({ people: 10 });
  await signIn(platform.accounts[0]);
});
afterAll(() => platform.close());

const center = () => RootStore.getState().appCenter;
const apps = () => center().appList.flatMap(({ appList }) => appList);
const idOf = (name: string) => apps().find(({ app_name }) => app_name === name)?.id ?? '';
const common = () => center().commonAppList?.map(({ app_name }) => app_name);
const saved = async () => (await AppCenterApi.getCommonAppList())[0].value?.map(({ appID }) => appID);

beforeEach(async () => {
  await platform.control.behave();
  memoryPage.answer('dbExecute', () => ({ errCode: 0, data: { categories: [], ads: null } }));
  RootStore.dispatch({ type: 'RESET' });
  await RootStore.dispatch(initAllApps());
  await AppCenterApi.updateCommonAppList(['任务', '笔记', '桥接'].map(name => ({ appID: idOf(name) })));
  await RootStore.dispatch(initAllApps());
});

test('each app counts once, and only what says something of apps changes anything', () => {
  const badges = (detail: Record<string, number>) =>
    RootStore.dispatch(updateBadgeWithData({ 'com.norvale.tilo.app-store': { total: 99, detail } }));
  badges({ [idOf('任务')]: 5, [idOf('笔记')]: -2, gone: 7 });
  const shown = () =>
    [...apps(), ...(center().commonAppList ?? [])].flatMap(app => (app.badge ? [app.app_name, app.badge] : []));
  // The tasks stand in two categories and among the user's own.
  const counted = ['任务', 5, '任务', 5, '任务', 5];
  expect([shown(), center().totalAppBadge]).toEqual([counted, 3]);
  RootStore.dispatch(updateBadgeWithData({ other: { total: 1, detail: {} } }));
  expect(shown()).toEqual(counted);
});

test("the user's own list changes once the server has it", async () => {
  expect(await RootStore.dispatch(addCommonApp(idOf('媒体')))).toBe('0');
  expect(await RootStore.dispatch(addCommonApp(idOf('媒体')))).toBe('2');
  expect(await RootStore.dispatch(addCommonApp('unknown'))).toBeUndefined();
  const [first, ...others] = center().commonAppList ?? [];
  expect(await RootStore.dispatch(sortCommonApp([...others, first]))).toBe(true);
  await RootStore.dispatch(removeCommonApp(others[0]));
  expect(common()).toEqual(['桥接', '媒体', '任务']);
  expect(await saved()).toEqual(center().commonAppList?.map(({ id }) => id));

  await platform.control.misbehave(WRITE, broken);
  expect(await RootStore.dispatch(addCommonApp(idOf('笔记')))).toBe('1');
  expect(await RootStore.dispatch(sortCommonApp([]))).toBe(false);
  await RootStore.dispatch(removeCommonApp(first));
  expect(common()).toEqual(['桥接', '媒体', '任务']);
});

test('what the catalogue lacks for a moment stays among the chosen apps', async () => {
  const before = await saved();
  const { categories } = await AppCenterApi.getAppCenterData();
  const others = categories.map(one => ({ ...one, appList: one.appList.filter(app => app.id !== idOf('笔记')) }));
  await platform.control.misbehave(CATALOGUE, { add: { categories: others } });
  await RootStore.dispatch(initAllApps());
  expect(common()).toEqual(['任务', '桥接']);
  await RootStore.dispatch(sortCommonApp(center().commonAppList?.toReversed() ?? []));
  expect(await saved()).toEqual(before?.toReversed());
  await RootStore.dispatch(removeCommonApp(center().commonAppList?.[0] as LightApp));
  expect(await saved()).toEqual(before?.slice(0, 2).reverse());
});

test('an app that is added to a list that has not come takes the place of none', async () => {
  RootStore.dispatch({ type: 'RESET' });
  await platform.control.misbehave(READ, broken);
  await RootStore.dispatch(initAllApps());
  expect(await RootStore.dispatch(addCommonApp(idOf('媒体')))).toBe('1');
  await platform.control.behave();
  expect(await RootStore.dispatch(addCommonApp(idOf('媒体')))).toBe('0');
  expect(common()).toEqual(['任务', '笔记', '桥接', '媒体']);
});

test('without its server the app center shows what was stored', async () => {
  const stored = {
    categories: [{ categoryID: '1', categoryName: 'Stored', appList: [{ id: idOf('任务') }] }],
    ads: null,
  };
  memoryPage.answer('dbExecute', () => ({ errCode: 0, data: stored }));
  await platform.control.misbehave(CATALOGUE, broken);
  await RootStore.dispatch(initAllApps());
  expect(center()).toMatchObject({ appListState: 'error', appList: [{ categoryName: 'Stored' }], commonAppList: [{}] });
});

import { type AppBadgeData, type lightAppCenter, lookUp, type Read } from '../../shared/records';
import { AppCenterService } from '../services/appCenterService';
import { makeEnterpriseQueue } from '../services/here';
import { logger } from '../services/logger';
import { AppCenterApi } from '../services/servers';
import { Toast } from '../services/toast';
import type { AppCategory, LightApp, Work } from '.';

/** The dialog lets the user choose this many; apps that are added from their own window may exceed it. */
export const MAX_COMMON_APPS = 12;

const BADGES = 'com.norvale.tilo.app-store';

const appsOf = (categories: readonly AppCategory[]) => categories.flatMap(({ appList }) => appList);

/** Sets the apps' unread counts. An app whose count stays keeps its record, so that it isn't drawn again. */
function withBadges<Apps extends readonly LightApp[] | undefined>(apps: Apps, countOf: (id: string) => number) {
  return apps?.map(app => {
    const badge = Math.max(0, countOf(app.id));
    return app.badge === badge ? app : { ...app, badge };
  }) as Apps;
}

/** Sets the unread count of each app, if the data has any. */
export const updateBadgeWithData =
  (data?: AppBadgeData): Work<void> =>
  (dispatch, getState) => {
    const counts = data?.[BADGES] && (data[BADGES].detail ?? {});
    if (!counts) return;
    const countOf = (id: string) => lookUp(counts, id) ?? 0;
    const { appList, commonAppList } = getState().appCenter;
    const ids = new Set(appsOf(appList).map(({ id }) => id));
    dispatch({
      type: 'UPDATE_APP_BADGES',
      appList: appList.map(category => ({ ...category, appList: withBadges(category.appList, countOf) })),
      commonAppList: withBadges(commonAppList, countOf),
      totalAppBadge: [...ids].reduce((sum, id) => sum + countOf(id), 0),
    });
  };

export const getAppBadge = (): Work => async dispatch => {
  try {
    dispatch(updateBadgeWithData(await AppCenterApi.getApplicationBadge()));
  } catch (error) {
    logger.warn('no unread counts of apps', error);
  }
};

/** The user's own choice among the apps of these categories, in their order. */
export const initCommonAppList =
  (categories: readonly AppCategory[]): Work =>
  async dispatch => {
    dispatch({ type: 'LOAD_COMMON_APPS_START', state: 'start' });
    try {
      const saved = await AppCenterService.getCommonAppList();
      const apps = appsOf(categories);
      const commonAppList = saved.flatMap(({ appID }) => apps.find(({ id }) => id === appID) ?? []);
      dispatch({ type: 'LOAD_COMMON_APPS_SUCCESS', state: 'success', commonAppList });
    } catch (error) {
      logger.error('initCommonAppList', error);
      dispatch({ type: 'LOAD_COMMON_APPS_ERROR', state: 'error' });
    }
  };

/** All apps, from the server or else as they were stored last, then the user's choice and what waits in them. */
export const initAllApps = (): Work => async (dispatch, getState) => {
  dispatch({ type: 'LOAD_APPS_START', state: 'start' });
  let data: Read<typeof lightAppCenter> | undefined;
  let hasFailed = false;
  try {
    data = await AppCenterService.getAppCenterData();
  } catch (error) {
    logger.error('initAllApps', error);
    hasFailed = true;
    data = await AppCenterService.getLocalAppCenterData().catch(() => undefined);
  }
  if (!data) return void dispatch({ type: 'LOAD_APPS_ERROR', state: 'error' });

  const badges = new Map(appsOf(getState().appCenter.appList).map(({ id, badge }) => [id, badge]));
  const appList = data.categories.map(category => ({
    ...category,
    appList: withBadges(category.appList, id => badges.get(id) ?? 0),
  }));
  const catalogue = { appList, appCenterAds: data.ads ?? [] };
  if (hasFailed) dispatch({ type: 'LOAD_APPS_ERROR', state: 'error', ...catalogue });
  else dispatch({ type: 'LOAD_APPS_SUCCESS', state: 'success', ...catalogue });
  await dispatch(initCommonAppList(appList));
  if (!hasFailed) await dispatch(getAppBadge());
};

/**
 * Puts other apps in the place of those that are shown. The server's list may have more: apps that the catalogue lacks
 * for a moment, or that were chosen elsewhere. They stay where they are.
 */
async function save(shown: readonly LightApp[], apps: readonly LightApp[]) {
  const next = apps.map(({ id }) => id);
  const isNext = new Set(next);
  const saved = (await AppCenterService.getCommonAppList())
    .filter(({ appID }) => isNext.has(appID) || !shown.some(({ id }) => id === appID))
    .map(({ appID }) => (isNext.has(appID) && next.shift()) || appID);
  await AppCenterService.updateCommonAppList([...saved, ...next].map(appID => ({ appID })));
}

const queue = makeEnterpriseQueue();
/** Changes of the user's choice are made one after the other: each begins with what the last one has left. */
const inTurn =
  <Answer>(change: Work<Promise<Answer>>): Work<Promise<Answer>> =>
  dispatch =>
    queue(() => dispatch(change));

/** Adds an app to the user's choice. "0": it is there now, "1": that failed, "2": it was there; nothing for an unknown app. */
export const addCommonApp = (id: string) =>
  inTurn<'0' | '1' | '2' | undefined>(async (dispatch, getState) => {
    const { appList } = getState().appCenter;
    const app = appsOf(appList).find(app => app.id === id);
    if (!app) return undefined;
    // A list that was never loaded would be saved as an empty one.
    if (getState().appCenter.commonAppListState !== 'success') await dispatch(initCommonAppList(appList));
    const { commonAppList = [], commonAppListState } = getState().appCenter;
    if (commonAppListState !== 'success') return '1';
    if (commonAppList.some(app => app.id === id)) return '2';
    dispatch({ type: 'ADD_COMMON_APP_STATE_CHANGE', state: 'start' });
    try {
      await save(commonAppList, [...commonAppList, app]);
      dispatch({ type: 'ADD_COMMON_APP', commonAppList: [...commonAppList, app] });
      return '0';
    } catch (error) {
      logger.error('addCommonApp', error);
      dispatch({ type: 'ADD_COMMON_APP_STATE_CHANGE', state: 'error' });
      return '1';
    }
  });

export const removeCommonApp = ({ id }: LightApp) =>
  inTurn(async (dispatch, getState) => {
    const { commonAppList: shown = [] } = getState().appCenter;
    const commonAppList = shown.filter(app => app.id !== id);
    dispatch({ type: 'REMOVE_COMMON_APP_STATE_CHANGE', state: 'start' });
    try {
      await save(shown, commonAppList);
      dispatch({ type: 'REMOVE_COMMON_APP', commonAppList });
    } catch (error) {
      logger.error('removeCommonApp', error);
      Toast.showTextWithKey('errorOccurred');
      dispatch({ type: 'REMOVE_COMMON_APP_STATE_CHANGE', state: 'error' });
    }
  });

/** Keeps another order of the user's choice; answers whether the server has taken it. */
export const sortCommonApp = (commonAppList: readonly LightApp[]) =>
  inTurn(async (dispatch, getState) => {
    try {
      await save(getState().appCenter.commonAppList ?? [], commonAppList);
      dispatch({ type: 'SORT_COMMON_APP', commonAppList });
      return true;
    } catch (error) {
      logger.error('sortCommonApp', error);
      return false;
    }
  });

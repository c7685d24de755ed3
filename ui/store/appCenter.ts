import type { AppCenterAd, LightApplicationRow } from '../../shared/records';
import { assign, makeDataSlice, type RequestState } from './slice';

/** `badge` is its unread count. */
export type LightApp = LightApplicationRow & { badge?: number };

export interface AppCategory {
  categoryID: string;
  categoryName: string | null;
  appList: readonly LightApp[];
}

export interface AppCenterState {
  appList: readonly AppCategory[];
  appListState?: RequestState;
  appCenterAds?: readonly AppCenterAd[];
  /** The user's own choice, in their order. */
  commonAppList?: readonly LightApp[];
  commonAppListState?: RequestState;
  addCommonAppState?: RequestState;
  removeCommonAppState?: RequestState;
  /** Each app counts once, in however many categories it is. */
  totalAppBadge?: number;
}

type Catalogue = Pick<AppCenterState, 'appList' | 'appCenterAds'>;
type Common = Required<Pick<AppCenterState, 'commonAppList'>>;

export interface AppActions {
  LOAD_APPS_START: { state: 'start' };
  LOAD_APPS_SUCCESS: Catalogue & { state: 'success' };
  /** With the stored catalogue, where there is one. */
  LOAD_APPS_ERROR: Partial<Catalogue> & { state: 'error' };
  LOAD_COMMON_APPS_START: { state: 'start' };
  LOAD_COMMON_APPS_SUCCESS: Common & { state: 'success' };
  LOAD_COMMON_APPS_ERROR: { state: 'error' };
  ADD_COMMON_APP_STATE_CHANGE: { state: 'start' | 'error' };
  ADD_COMMON_APP: Common;
  REMOVE_COMMON_APP_STATE_CHANGE: { state: 'start' | 'error' };
  REMOVE_COMMON_APP: Common;
  SORT_COMMON_APP: Common;
  UPDATE_APP_BADGES: Pick<AppCenterState, 'appList' | 'commonAppList'> & { totalAppBadge: number };
}

const appListState = ({ state, ...catalogue }: { state: RequestState } & Partial<Catalogue>) => ({
  ...assign(catalogue),
  appListState: state,
});
const commonAppListState = ({ state, ...common }: { state: RequestState } & Partial<Common>) => ({
  ...assign(common),
  commonAppListState: state,
});

export const appCenterReducer = makeDataSlice<AppCenterState, AppActions>(
  { appList: [] },
  {
    LOAD_APPS_START: appListState,
    LOAD_APPS_SUCCESS: appListState,
    LOAD_APPS_ERROR: appListState,
    LOAD_COMMON_APPS_START: commonAppListState,
    LOAD_COMMON_APPS_SUCCESS: commonAppListState,
    LOAD_COMMON_APPS_ERROR: commonAppListState,
    ADD_COMMON_APP_STATE_CHANGE: ({ state }) => ({ addCommonAppState: state }),
    ADD_COMMON_APP: ({ commonAppList }) => ({ commonAppList, addCommonAppState: 'success' }),
    REMOVE_COMMON_APP_STATE_CHANGE: ({ state }) => ({ removeCommonAppState: state }),
    REMOVE_COMMON_APP: ({ commonAppList }) => ({ commonAppList, removeCommonAppState: 'success' }),
    SORT_COMMON_APP: assign,
    UPDATE_APP_BADGES: assign,
  },
);

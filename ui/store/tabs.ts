import type { navTab, Read } from '../../shared/records';
import { assign, makeDataSlice, type RequestState } from './slice';

/** A tab of the navigation bar; the `active` one is shown now. */
export type NavTab = Read<typeof navTab> & { active: boolean };

const chatTab: NavTab = {
  uri: 'native://communicate',
  name: 'communicate',
  type: 'native',
  title: { 'en-US': 'Chat', 'zh-Hans': '沟通', 'zh-Hant': '溝通' },
  selected: false,
  active: true,
  properties: { canOpenContact: true, canCreateChannel: true },
};

/** The tabs of the navigation bar. */
export interface TabsState {
  navList: readonly NavTab[];
  activeTabId: string | null;
  /** Shown while `activeTabId` is null. */
  defaultActiveTabId: string;
  navTabsState?: RequestState;
}

type Tabs = Pick<TabsState, 'navList' | 'activeTabId'>;

export interface TabsActions {
  SHOW_MAIN_TAB: Tabs & { navTabsState: RequestState; defaultActiveTabId?: string };
  CHANGE_MAIN_TAB: Tabs;
}

export const tabsReducer = makeDataSlice<TabsState, TabsActions>(
  { navList: [chatTab], activeTabId: null, defaultActiveTabId: chatTab.uri },
  {
    SHOW_MAIN_TAB: assign,
    // Clears `navTabsState`: once the user has chosen a tab, a failed loading of the tabs isn't repeated.
    CHANGE_MAIN_TAB: ({ navList, activeTabId }) => ({ navList, activeTabId, navTabsState: undefined }),
  },
);

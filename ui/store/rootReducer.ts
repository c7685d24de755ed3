import { combineReducers } from '@reduxjs/toolkit';
import { type ActionOf, makeDataSlice, makeSlice } from './slice';

/** A tab of the navigation bar. */
export interface NavTab {
  uri: string;
  name: string;
  type: 'native' | 'web';
  title: { 'en-US': string; 'zh-Hans': string; 'zh-Hant': string };
  /** The server's choice for the start. */
  selected: boolean;
  /** Shown now. */
  active: boolean;
  properties?: Record<string, unknown>;
}

const chatTab: NavTab = {
  uri: 'native://communicate',
  name: 'communicate',
  type: 'native',
  title: { 'en-US': 'Chat', 'zh-Hans': '沟通', 'zh-Hant': '溝通' },
  selected: false,
  active: true,
  properties: { canOpenContact: true, canCreateChannel: true },
};

export interface ChannelState {
  navList: NavTab[];
  activeTabId: string | null;
  defaultActiveTabId: string;
}

interface PageActions {
  Change_Setting_Page_Display: { display: boolean };
}

export const rootReducer = combineReducers({
  channel: makeDataSlice<ChannelState, object>(
    { navList: [chatTab], activeTabId: null, defaultActiveTabId: chatTab.uri },
    {},
  ),
  chat: makeDataSlice({ channelList: [], msgList: [] }, {}),
  contacts: makeDataSlice(
    {
      searchvalue: '',
      searchlist: [],
      contacts: [],
      depts: [],
      subNavDepts: [],
      openedDepts: [],
      selectedContacts: [],
      contacts_disUsers: [],
      contacts_disDepts: [],
      contacts_openedDepts: [],
    },
    {},
  ),
  drive: makeDataSlice({ volumes: [], files: [], memberSelections: new Set() }, {}),
  appCenterModel: makeDataSlice({ appList: [] }, {}),
  /** Whether the settings cover the pages of the tabs. */
  appPageManager: makeSlice<{ settingPageDisplay: boolean }, PageActions>(
    { settingPageDisplay: false },
    { Change_Setting_Page_Display: ({ display }) => ({ settingPageDisplay: display }) },
  ),
});

export type RootState = ReturnType<typeof rootReducer>;
export type AppAction = ActionOf<PageActions & { RESET: object }>;

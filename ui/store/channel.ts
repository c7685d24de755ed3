import type { navTab, Read, SocketConnectError, SocketStatus } from '../../shared/records';
import type { ClientConfig } from '../services/session';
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

/** The tabs, and the link to the chat server. */
export interface ChannelState {
  navList: readonly NavTab[];
  activeTabId: string | null;
  /** Shown while `activeTabId` is null. */
  defaultActiveTabId: string;
  navTabsState?: RequestState;
  socketStatus?: SocketStatus;
  socketError?: SocketConnectError;
  /** The user has asked for another attempt less than 3 s ago. */
  isConnecting?: boolean;
  clientConfig?: ClientConfig;
}

type Link = Required<Pick<ChannelState, 'socketStatus' | 'socketError'>>;
type Tabs = Pick<ChannelState, 'navList' | 'activeTabId'>;

export interface ChannelActions {
  CHANGE_LINK: Link;
  RECONNECT_LINK: { isConnecting: boolean };
  LOAD_CLIENT_CONFIG: { clientConfig: ClientConfig };
  SHOW_MAIN_TAB: Tabs & { navTabsState: RequestState; defaultActiveTabId?: string };
  CHANGE_MAIN_TAB: Tabs;
}

export const channelReducer = makeDataSlice<ChannelState, ChannelActions>(
  { navList: [chatTab], activeTabId: null, defaultActiveTabId: chatTab.uri },
  {
    CHANGE_LINK: assign,
    RECONNECT_LINK: assign,
    LOAD_CLIENT_CONFIG: assign,
    SHOW_MAIN_TAB: assign,
    // Clears `navTabsState`: once the user has chosen a tab, a failed loading of the tabs isn't repeated.
    CHANGE_MAIN_TAB: ({ navList, activeTabId }) => ({ navList, activeTabId, navTabsState: undefined }),
  },
);

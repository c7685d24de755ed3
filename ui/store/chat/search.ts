import type { ChannelListItem, ContactHit, LightApplicationRow, Message } from '../../../shared/records';
import { assign, type Cases } from '../slice';

/** A conversation with messages that hold the keyword. */
export interface ChannelMsgCount
  extends Pick<ChannelListItem, 'id' | 'type' | 'title' | 'memberUsers' | 'profile' | 'serviceId'> {
  count: number;
  /** The newest of them. */
  msg: { id: string; display: string; channel: string };
}

/** What was found so far; a kind that isn't there yet is still being searched. */
export interface SearchAllResult {
  keyword?: string | null;
  /** With the departments above each, from the company down. */
  contacts?: readonly (ContactHit & { fullPathDep?: string })[];
  channelMsgs?: readonly ChannelMsgCount[];
  allFileMsgs?: readonly Message[];
  apps?: readonly LightApplicationRow[];
  groupChats?: readonly ChannelListItem[];
  utility?: readonly ChannelListItem[];
}

/** What the search boxes of the tabs found, by the uri of the tab. */
export type ModuleSearchResult = { keyword?: string | null } & {
  [Tab in `native://${string}`]?: SearchAllResult;
};

export interface SearchState {
  searchOn?: boolean;
  /** Where the search dialog opens when a tab's search box hands its result over. */
  allSearchActiveTab?: string;
  allSearchSelectedItem?: ChannelMsgCount;
  /** What is searched now: results of an earlier keyword are dropped. */
  searchAllKeyword?: string;
  searchResult?: SearchAllResult | null;
  moduleSearchOn?: boolean;
  searchModuleKeyword?: string;
  searchModuleResult?: ModuleSearchResult;
}

type State = SearchState;

export interface SearchActions {
  SEARCH_ALL_ON_OFF: { searchOn: boolean } & Pick<
    State,
    'allSearchActiveTab' | 'allSearchSelectedItem' | 'searchResult'
  >;
  SEARCH_ALL: { searchAllKeyword: string } | { searchResult: SearchAllResult | null };
  MODULE_SEARCH_ON_OFF: { moduleSearchOn: boolean };
  SEARCH_Module_ALL_KEYWORD: { searchModuleKeyword: string };
  SEARCH_Module_ALL: { searchResult: ModuleSearchResult };
}

export const searchCases: Cases<State, SearchActions> = {
  SEARCH_ALL_ON_OFF: ({ searchOn, allSearchActiveTab, allSearchSelectedItem, searchResult }) => ({
    searchOn,
    allSearchActiveTab,
    allSearchSelectedItem,
    searchResult,
    moduleSearchOn: false,
  }),
  SEARCH_ALL: assign,
  MODULE_SEARCH_ON_OFF: assign,
  SEARCH_Module_ALL_KEYWORD: assign,
  SEARCH_Module_ALL: ({ searchResult }) => ({ searchModuleResult: searchResult }),
};

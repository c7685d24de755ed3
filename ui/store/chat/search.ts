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

/** The search boxes of the tabs; the search dialog keeps its own. */
export interface SearchState {
  moduleSearchOn?: boolean;
  searchModuleKeyword?: string;
  searchModuleResult?: ModuleSearchResult;
}

export interface SearchActions {
  MODULE_SEARCH_ON_OFF: { moduleSearchOn: boolean };
  SEARCH_Module_ALL_KEYWORD: { searchModuleKeyword: string };
  SEARCH_Module_ALL: { searchResult: ModuleSearchResult };
}

export const searchCases: Cases<SearchState, SearchActions> = {
  MODULE_SEARCH_ON_OFF: assign,
  SEARCH_Module_ALL_KEYWORD: assign,
  SEARCH_Module_ALL: ({ searchResult }) => ({ searchModuleResult: searchResult }),
};

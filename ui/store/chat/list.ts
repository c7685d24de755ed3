import type { ChannelListItem } from '../../../shared/records';
import { assign, type Cases, type RequestState } from '../slice';

export type ChannelListErrorCode =
  'client_network_instability' | 'chat_service_busy' | 'chat_request_timeout' | 'chat_request_fail' | 'disk_full';

/** The conversation list. */
export interface ListState {
  /** In the order shown: a change replaces one record and copies the array, so that one row is drawn. */
  channelList: readonly ChannelListItem[];
  channelListState?: RequestState;
  /** Whether the list was there once, stored or from the server. Before, pushes may have brought single conversations. */
  isListLoaded?: boolean;
  channelListErrorCode?: ChannelListErrorCode;
  /** The list scrolls to it and marks it. */
  focusChannel?: ChannelListItem | null;
}

type List = Pick<ListState, 'channelList'>;

export interface ListActions {
  LOAD_CHANNELS_START: { state: 'start' };
  LOAD_CHANNELS_SUCCESS: { state: 'success' };
  /** The stored list, before the server's. */
  LOAD_STORED_CHANNELS: List;
  LOAD_CHANNELS_ERROR: { state: 'error'; errorCode: ChannelListErrorCode };
  UPDATE_CHANNELS: List;
  FOCUS_CHANNEL: { focusChannel: ChannelListItem | null };
  REMOVE_CHANNEL: List;
}

export const listCases: Cases<ListState, ListActions> = {
  LOAD_CHANNELS_START: ({ state }) => ({ channelListState: state, channelListErrorCode: undefined }),
  LOAD_CHANNELS_SUCCESS: ({ state }) => ({
    isListLoaded: true,
    channelListState: state,
    channelListErrorCode: undefined,
  }),
  LOAD_STORED_CHANNELS: ({ channelList }) => ({ channelList, isListLoaded: true }),
  LOAD_CHANNELS_ERROR: ({ state, errorCode }) => ({ channelListState: state, channelListErrorCode: errorCode }),
  UPDATE_CHANNELS: assign,
  FOCUS_CHANNEL: assign,
  REMOVE_CHANNEL: assign,
};

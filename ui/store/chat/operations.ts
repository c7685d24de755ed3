import type { ChannelListItem } from '../../../shared/records';
import { assign, type Cases, type RequestState } from '../slice';
import type { ActiveChannel, ConversationState } from './conversation';
import type { ListState } from './list';

export interface OperationState {
  /** How far the last new conversation has got. */
  createStatus?: RequestState;
}

type State = OperationState &
  Pick<ListState, 'channelList' | 'focusChannel'> &
  Pick<ConversationState, 'activeChannel'>;

/** `activeChannel` is there where the conversation that changed is the open one. */
type Changed = Pick<State, 'channelList' | 'activeChannel'>;
type Left = Pick<State, 'channelList'> & { activeChannel?: ActiveChannel | null };

export interface OperationActions {
  CREATE_CHANNEL_START: object;
  CREATE_CHANNEL_SUCCESS: { focusChannel: ChannelListItem };
  CREATE_CHANNEL_ERROR: object;
  UPDATE_ACTIVE_CHANNEL: Changed;
  HIDE_CHANNEL_SUCCESS: Left;
  /** The user has left the group, or ended it for everybody. */
  QUIT_GROUP_SUCCESS: Left;
}

const leave = ({ channelList, activeChannel }: Left) => ({ channelList, activeChannel, focusChannel: null });

export const operationCases: Cases<State, OperationActions> = {
  CREATE_CHANNEL_START: () => ({ createStatus: 'start' }),
  CREATE_CHANNEL_SUCCESS: action => ({ ...assign(action), createStatus: 'success' }),
  CREATE_CHANNEL_ERROR: () => ({ createStatus: 'error' }),
  UPDATE_ACTIVE_CHANNEL: assign,
  HIDE_CHANNEL_SUCCESS: leave,
  QUIT_GROUP_SUCCESS: leave,
};

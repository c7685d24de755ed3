import type { FavoriteContent, Message, SysConfig } from '../../../shared/records';
import { assign, type Cases, makeDataSlice } from '../slice';
import { type ConversationActions, type ConversationState, conversationCases } from './conversation';
import { type ListActions, type ListState, listCases } from './list';
import { type OperationActions, type OperationState, operationCases } from './operations';

/** 100: offline; 110: online without the chat service; 111: both are there. */
export type ClientNetworkStatus = 100 | 110 | 111;

interface FrameState {
  clientNetworkStatus?: ClientNetworkStatus;
  configInfo?: SysConfig;
  /** How many people a group may have. */
  groupMemberLimit?: number;
  isAssistantShown?: boolean;
  /** What the assistant is asked about, and when it was handed over. */
  assistantQuestion?: Message & { atAIAssistance: number };
  favorites?: readonly FavoriteContent[];
}

interface FrameActions {
  CHANGE_NETWORK_STATUS: { clientNetworkStatus: ClientNetworkStatus };
  UPDATE_CONFIG: { config: SysConfig };
  LOAD_GROUP_MEMBER_LIMIT: { groupMemberLimit: number };
  SHOW_ASSISTANT: { isShow: boolean; msg?: FrameState['assistantQuestion'] };
  LOAD_FAVORITES: { favorites: readonly FavoriteContent[] };
}

const frameCases: Cases<FrameState, FrameActions> = {
  CHANGE_NETWORK_STATUS: assign,
  UPDATE_CONFIG: ({ config }) => ({ configInfo: config }),
  LOAD_GROUP_MEMBER_LIMIT: assign,
  SHOW_ASSISTANT: ({ isShow, msg }) => ({ isAssistantShown: isShow, assistantQuestion: msg }),
  LOAD_FAVORITES: assign,
};

export type ChatState = ListState & ConversationState & OperationState & FrameState;
export type ChatActions = ListActions & ConversationActions & OperationActions & FrameActions;

export const chatReducer = makeDataSlice<ChatState, ChatActions>(
  { channelList: [], msgList: [] },
  { ...listCases, ...conversationCases, ...operationCases, ...frameCases },
);

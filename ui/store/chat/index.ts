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
  showAiAgent?: boolean;
  /** What the assistant is asked about, and when it was handed over. */
  sendAiAgentMsg?: Message & { atAIAssistance: number };
  collectListData?: readonly FavoriteContent[];
}

interface FrameActions {
  Change_Network_Status: { clientNetworkStatus: ClientNetworkStatus };
  UPDATE_CONFIG: { config: SysConfig };
  CHANNEL_Group_Member_Limit: { groupMemberLimit: number };
  OPEN_AIAGENT: { isShow: boolean; msg?: FrameState['sendAiAgentMsg'] };
  ALL_COLLECT_LIST_DATA: { collectListData: readonly FavoriteContent[] };
}

const frameCases: Cases<FrameState, FrameActions> = {
  Change_Network_Status: assign,
  UPDATE_CONFIG: ({ config }) => ({ configInfo: config }),
  CHANNEL_Group_Member_Limit: assign,
  OPEN_AIAGENT: ({ isShow, msg }) => ({ showAiAgent: isShow, sendAiAgentMsg: msg }),
  ALL_COLLECT_LIST_DATA: assign,
};

export type ChatState = ListState & ConversationState & OperationState & FrameState;
export type ChatActions = ListActions & ConversationActions & OperationActions & FrameActions;

export const chatReducer = makeDataSlice<ChatState, ChatActions>(
  { channelList: [], msgList: [] },
  { ...listCases, ...conversationCases, ...operationCases, ...frameCases },
);

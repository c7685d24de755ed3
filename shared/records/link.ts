import type { MessageContent } from './contents';
import type { ChatEnvelope, Message, MessageStates } from './messages';

/** State of the link to the chat server. */
export type SocketStatus = 'initing' | 'unconnected' | 'connecting' | 'connected' | 'disconnected';

/** What went wrong last on the link; pages choose their texts by these values. */
export const socketConnectError = {
  none: 'none',
  clientRegistryFail: 'client_registry_fail',
  connectedFail: 'socket_connected_fail',
  connectedFailTryAgainLater: 'connected_fail_try_again_later ', // ends in a blank
  connectedFailLoginAgain: 'connected_fail_login_again',
  connectedTimeout: 'socket_connected_timeout',
  serviceNotAvailable: 'socket_service_not_available',
  serviceInstability: 'chat_service_not_instability',
  loginInfoInvalid: 'socket_login_info_invalid',
  loginInfoInvalidLoginAgain: 'socket_login_info_invalid_login_again',
} as const;
export type SocketConnectError = (typeof socketConnectError)[keyof typeof socketConnectError];

export interface LinkState {
  status: SocketStatus;
  socketError: SocketConnectError;
}

/** What a page asks of the chat server. */
export interface SocketRequest {
  /** The acknowledgement of a server's command has `status` 200 alone. */
  action: ChatEnvelope['action'];
  /** Unique among the requests that wait; the server's reply carries it too. */
  tracer: string;
  body?: unknown;
}

/** The server's envelope as it came, or an action with status 503 and "ConnectError" alone while there is no link. */
export type SocketReply = ChatEnvelope;

/** A command that the server sends to every client of a conversation. */
export interface ClientCommand {
  context: {
    action: string;
    params?: Record<string, unknown>;
    /** The back end's system message about the command. */
    msg?: Message;
  };
  from?: { id: string | number; name?: string };
  channel?: string;
}

export interface MessageStateUpdate {
  msgId: string;
  channelId: string;
  states: MessageStates;
}

/** Unread counts of the apps by the server's name of their kind. */
export type AppBadgeData = Record<string, { total: number; detail: Record<string, number> }>;

/** A chat message in the form of older servers. */
export interface LegacyChatMessage {
  mid: string;
  type: string;
  to: string;
  from: { uid: string | number; title?: string };
  timestamp: number;
  body: MessageContent | string;
}

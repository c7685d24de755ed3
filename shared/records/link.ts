import type { MessageContent } from './contents';
import type { ChatEnvelope, Message, MessageStates } from './messages';

/** State of the link to the chat server. */
export type SocketStatus = 'initing' | 'unconnected' | 'connecting' | 'connected' | 'disconnected';

/** The last error of the link. Pages choose their texts by these values. */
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

/** A request of a page to the chat server. */
export interface SocketRequest {
  /** To acknowledge a command of the server, it consists only of `status` 200. */
  action: ChatEnvelope['action'];
  /** Unique among the waiting requests; the server's reply has the same. */
  tracer: string;
  body?: unknown;
}

/** The server's reply as it came. Without a link it only has an action with status 503 and "ConnectError". */
export type SocketReply = ChatEnvelope;

/** A command that the server sends to every client of a conversation. */
export interface ClientCommand {
  context: {
    action: string;
    params?: Record<string, unknown>;
    /** The system message that the back end has written about the command. */
    msg?: Message;
  };
  from?: { id: string | number; name?: string };
  channel?: string;
  /** The back end could not store it, so that the server has to send it again. */
  isUnsaved?: boolean;
}

export interface MessageStateUpdate {
  msgId: string;
  channelId: string;
  states: MessageStates;
}

/** Unread counts of the apps, by the kind of app as the server calls it. */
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

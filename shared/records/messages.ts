import type { MessageContent, MessageContents, MessageType } from './contents';

/** How far an outgoing message has got; stored and compared as these texts. */
export const messageSendState = {
  SENDING: 'msg_loading',
  UPLOADING: 'msg_uploading',
  SUCCESSFUL: 'msg_successful',
  UPLOAD_ERR: 'msg_upload_error',
  SEND_ERR: 'msg_error',
  RECALLED: 'msg_recalled',
} as const;
export type MessageSendState = (typeof messageSendState)[keyof typeof messageSendState];

/** User ids by how far a message has got with them. */
export interface MessageStates {
  sent?: string[];
  delivered?: string[];
  read?: string[];
}

/**
 * A message as the database answers it, as a push is turned into it, and as a page holds it: ids are texts, times are
 * milliseconds since the epoch.
 */
export interface Message<Type extends string = string> {
  id: string;
  type: Type;
  /** The conversation's id. */
  channel: string;
  channelType?: string;
  content: Type extends MessageType ? MessageContents[Type] : MessageContent;
  creationDate: number;
  from: {
    user: string;
    enterprise?: string /** As the sender called themselves, where the message says it. */;
    userName?: string;
  };
  sendState: MessageSendState;
  /** The text with names in place of its mentions' keys. */
  display?: string;
  isRecalled?: boolean;
  recall?: { from: { id: string; name: string } };
  /** Who has received and read it; the user's own messages only. */
  states?: MessageStates;
  /** The id that its sender showed it under before the server had it. */
  uploadId?: string;
  tracer?: string;
  /** How much of its file has gone up, 0 to 1. */
  progress?: number;
  /** The downloaded or sent file on this machine; no peer can set it. */
  localPath?: string;
}

/** A chat message as the server pushes it and as it is handed to the store. */
export interface ChatMessage {
  /** Format of the message: "1.0". */
  message: string;
  id: string;
  type: string;
  channel: string;
  from?: { user: string | number; enterprise?: string | number };
  creationDate: string | number | Date;
  content: MessageContent;
  sendState?: MessageSendState;
  uploadId?: string;
  tracer?: string;
  localPath?: string;
  states?: MessageStates;
}

/** What every stored message has; `creationDate` is milliseconds since the epoch. */
interface StoredMessage {
  id: string;
  type: string;
  version: string | null;
  channel: string;
  /** The text shown for it; null where the message has none. */
  display: string | null;
  sendState: MessageSendState;
  creationDate: number;
  content: MessageContent;
  /** The downloaded or sent file. */
  localPath: string | null;
}

/** A stored message as a conversation shows it. */
export interface LocalMessageRecord extends StoredMessage {
  progress: string | null;
  from: { user: string | null; enterprise: string | null };
  isRecalled: true | 0;
  /** Who recalled it; recalled messages only. */
  recall?: { from: { id: string | null; name: string | null } };
  /** JSON text of `MessageStates`. */
  states: string | null;
  channelType: string | null;
}

/** A stored message as searches and histories return it. */
export interface FoundMessage extends StoredMessage {
  progress: string | null;
  from: { user: string | null; enterprise: string | null; userName: string | null; updateTime: string | null };
  isRecalled: 0;
  states?: string | null;
  content_name?: string | null;
  content_title?: string | null;
  content_subtitle?: string | null;
  content_messagetype?: string | null;
}

/** A message asked for by its id. */
export interface RawMessage extends StoredMessage {
  from_user: string | null;
  is_recalled: 0 | 1;
  recalled_user: string | null;
}

/** The newest message of all, the mark from which missed ones are fetched; `content` is JSON text. */
export type LatestMessage = Omit<StoredMessage, 'content' | 'localPath'> & { content: string };

/** How many of a conversation's messages hold the keyword; the message itself where it is one. */
export interface MessageKeywordCount {
  msg_id: string | null;
  msg_display: string | null;
  channel: string;
  count: number;
}

export interface MessageMonthGroup {
  creation_date: number;
  /** As in "2027-01", local time. */
  month: string;
  count: number;
  /** Joined by commas. */
  messageids: string;
  messages: FoundMessage[];
}

/** What travels on the chat link in both directions. A reply has no `path`. */
export interface ChatEnvelope<Body = unknown> {
  action: {
    method?: 'get' | 'post' | 'put' | 'delete';
    path?: string;
    query?: Record<string, unknown>;
    status?: number;
    errcode?: string;
  };
  headers?: { enterprise?: string; tracer?: string };
  body?: Body;
}

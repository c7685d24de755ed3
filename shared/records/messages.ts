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
    enterprise?: string;
    /** The sender's name, where the message or the search that found it says it. */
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

/** A chat message as the chat server says it; `toMessage` turns it into a `Message`. */
export interface ChatMessage {
  /** Format of the message: "1.0". */
  message?: string;
  id: string;
  type: string;
  channel: string | number;
  from?: { user: string | number; enterprise?: string | number; userName?: string };
  creationDate: string | number | Date;
  content: Omit<MessageContent, 'mentions'> & { mentions?: MessageContent['mentions'] | null };
  /** The user's own messages only. */
  states?: { [List in keyof MessageStates]?: (string | number)[] };
}

/** How many of a conversation's messages hold the keyword; the message itself where it is one. */
export interface MessageKeywordCount {
  msg_id: string | null;
  msg_display: string | null;
  channel: string;
  count: number;
}

export interface MessageMonthGroup {
  /** As in "2027-01", local time. */
  month: string;
  count: number;
  /** Newest first. */
  messages: Message[];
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

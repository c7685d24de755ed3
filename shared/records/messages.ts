import type { MessageContent, MessageContents, MessageType } from './contents';

/** The state of a message that the user sends. These texts are stored. */
export const messageSendState = {
  SENDING: 'msg_loading',
  UPLOADING: 'msg_uploading',
  SUCCESSFUL: 'msg_successful',
  UPLOAD_ERR: 'msg_upload_error',
  SEND_ERR: 'msg_error',
  RECALLED: 'msg_recalled',
} as const;
export type MessageSendState = (typeof messageSendState)[keyof typeof messageSendState];

/** The ids of the people whom a message was sent to, who have received it, and who have read it. */
export interface MessageStates {
  sent?: string[];
  delivered?: string[];
  read?: string[];
}

/** A message as it is stored and shown. Ids are texts, times are in milliseconds since the epoch. */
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
    /** The sender's name, if the message or the search comes with it. */
    userName?: string;
  };
  sendState: MessageSendState;
  /** The text with names filled in for mentions. */
  display?: string;
  isRecalled?: boolean;
  recall?: { from: { id: string; name: string } };
  /** Who has received and read it; only for the user's own messages. */
  states?: MessageStates;
  /** The id under which the sender's client showed it before the server had it. */
  uploadId?: string;
  tracer?: string;
  /** The uploaded part of its file, from 0 to 1. */
  progress?: number;
  /** The path of the downloaded or sent file on this machine. It is never taken from the server. */
  localPath?: string;
}

/** A chat message in the form of the chat server; `toMessage` turns it into a `Message`. */
export interface ChatMessage {
  /** The version of the format, "1.0". */
  message?: string;
  id: string;
  type: string;
  channel: string | number;
  from?: { user: string | number; enterprise?: string | number; userName?: string };
  creationDate: string | number | Date;
  content: Omit<MessageContent, 'mentions'> & {
    mentions?: MessageContent['mentions'] | null;
    /** A reply of older clients: the id of the message that it answers, and its own text. */
    mid?: string | number;
    source?: string;
    /** The name of the file in which this client stores a video's cover. */
    cover?: string;
  };
  /** Only for the user's own messages. */
  states?: { [List in keyof MessageStates]?: (string | number)[] };
}

/** The number of messages in a conversation that contain the keyword, with the message itself if there is only one. */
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
  /** The newest first. */
  messages: Message[];
}

/** What is sent over the chat link in both directions. Replies have no `path`. */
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

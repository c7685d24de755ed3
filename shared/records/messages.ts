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

/** The body of a message; which fields it has depends on the message's type. */
export interface MessageContent {
  text?: string;
  /** Key behind an at sign in the text, to the user's id. */
  mentions?: Record<string, string>;
  name?: string;
  title?: string;
  subtitle?: string;
  messageType?: string;
  uploadId?: string;
  [field: string]: unknown;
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

/** User ids by how far a message has got with them. */
export interface MessageStates {
  sent?: string[];
  delivered?: string[];
  read?: string[];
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

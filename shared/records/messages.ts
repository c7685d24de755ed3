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

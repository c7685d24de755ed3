import type { ChannelType } from './channels';
import type { Message } from './messages';

/** A favorite as its server lists it. */
export interface FavoriteEntry {
  id: string;
  type: 'CHANNEL_MESSAGE';
  /** "channel_message://", the conversation's id, "/", the message's id. */
  source: string;
  /** JSON text of its messages. */
  content: string;
  time: string | number;
}

/** A favorite as the client shows it. */
export interface FavoriteContent {
  /** Its id at the server. */
  collectId: string;
  collectTime: string | number;
  /** That of its one message, or "extended/complex-message" for several. */
  messageType: string;
  messageList: Message[];
  channel: string;
  /** What the conversation is called now, or was then. */
  channelName: string;
  /** Where the conversation is still known. */
  channelType?: ChannelType;
}

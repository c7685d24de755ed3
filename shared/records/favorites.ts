import type { ChannelType } from './channels';
import type { Message } from './messages';

/** A favorite in the form of its server. */
export interface FavoriteEntry {
  id: string;
  type: 'CHANNEL_MESSAGE';
  /** "channel_message://CONVERSATION/MESSAGE" with both ids. */
  source: string;
  /** The messages as JSON text. */
  content: string;
  time: string | number;
}

/** A favorite in the form in which it is shown. */
export interface FavoriteContent {
  /** Its id at the server. */
  collectId: string;
  collectTime: string | number;
  /** The type of its only message, or "extended/complex-message" if it has several. */
  messageType: string;
  messageList: Message[];
  channel: string;
  /** The conversation's present name or, if it is gone, the one from then. */
  channelName: string;
  /** The other person's English name, if they have one. */
  title_en?: string;
  /** Missing if the conversation isn't known any more. */
  channelType?: ChannelType;
}

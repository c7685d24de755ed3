import type { ChannelType } from './channels';
import { id, oneOf, or, type Read, record, someWords, time } from './fields';
import type { Message } from './messages';

/** A favorite in the form of its server. */
export const favoriteEntry = record({
  id,
  type: oneOf('CHANNEL_MESSAGE'),
  /** "channel_message://CONVERSATION/MESSAGE" with both ids. */
  source: someWords,
  /** The messages as JSON text. */
  content: someWords,
  time: or(time, 0),
});
export type FavoriteEntry = Read<typeof favoriteEntry>;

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

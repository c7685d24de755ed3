import type { Message, MessageType } from '../../../shared/records';

/** Where a message is shown: "favorites" is the list of them, "favorite" the window of one. */
type Place = 'conversation' | 'history' | 'merged' | 'quote' | 'favorites' | 'favorite';

/** What the component for a message's body gets. Sender, time and marks are drawn around it. */
export interface CardProps<Type extends MessageType> {
  message: Message<Type>;
  place: Place;
  /** Highlighted in the text. */
  keyword?: string;
}

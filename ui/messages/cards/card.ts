import type { Message, MessageType } from '../../../shared/records';

/** Among the favorites it is a row of many, as a favorite it has a window. */
type Place = 'conversation' | 'history' | 'merged' | 'quote' | 'favorites' | 'favorite';

/** What the body of a message is given; face, name, time and marks belong to the frame around it. */
export interface CardProps<Type extends MessageType> {
  message: Message<Type>;
  place: Place;
  /** Marked in the text. */
  keyword?: string;
}

import type { Message, MessageType } from '../../../shared/records';

/** What the body of a message is given; face, name, time and marks belong to the frame around it. */
export interface CardProps<Type extends MessageType> {
  message: Message<Type>;
  place: 'conversation' | 'history' | 'merged' | 'quote' | 'favorite';
  /** Marked in the text. */
  keyword?: string;
}

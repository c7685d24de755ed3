import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const CommentCard = ({ message }: CardProps<'comment/text-plain'>) => (
  <span>[A reply] {message.content.text}</span>
);

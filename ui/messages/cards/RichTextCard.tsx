import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const RichTextCard = ({ message }: CardProps<'text/plain' | 'text/markdown'>) => (
  <span>[A text] {message.content.text}</span>
);

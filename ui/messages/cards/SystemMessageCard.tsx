import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const SystemMessageCard = ({ message }: CardProps<'text/system'>) => (
  <span>[An event of the group] {message.content.text}</span>
);

import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const ExtendedCard = ({ message }: CardProps<'extended/card'>) => (
  <span>[A report, a task or an approval] {message.content.text}</span>
);

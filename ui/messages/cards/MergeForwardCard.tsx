import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const MergeForwardCard = ({ message }: CardProps<'extended/complex-message'>) => (
  <span>[A merged forward] {message.content.text}</span>
);

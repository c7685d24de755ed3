import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const LinkCard = ({ message }: CardProps<'extended/links'>) => <span>[A link] {message.content.text}</span>;

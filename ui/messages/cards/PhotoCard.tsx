import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const PhotoCard = ({ message }: CardProps<'media/image'>) => <span>[A picture] {message.content.text}</span>;

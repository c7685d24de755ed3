import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const VideoCard = ({ message }: CardProps<'media/video'>) => <span>[A video] {message.content.text}</span>;

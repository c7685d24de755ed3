import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const FileCard = ({ message }: CardProps<'file/regular-file'>) => <span>[A file] {message.content.text}</span>;

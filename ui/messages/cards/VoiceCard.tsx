import type { CardProps } from './card';

/** Not built yet: it says what will stand here. */
export const VoiceCard = ({ message }: CardProps<'media/voice'>) => (
  <span>[A voice message] {message.content.text}</span>
);

import type { ComponentType } from 'react';
import type { MessageType } from '../../../shared/records';
import { CommentCard } from './CommentCard';
import type { CardProps } from './card';
import { ExtendedCard } from './ExtendedCard';
import { FileCard } from './FileCard';
import { LinkCard } from './LinkCard';
import { MergeForwardCard } from './MergeForwardCard';
import { PhotoCard } from './PhotoCard';
import { RichTextCard } from './RichTextCard';
import { SystemMessageCard } from './SystemMessageCard';
import { UnsupportedMessageCard } from './UnsupportedMessageCard';
import { VideoCard } from './VideoCard';
import { VoiceCard } from './VoiceCard';

export type { CardProps } from './card';
export { FileReceiveConfirmModal } from './FileReceiveConfirmModal';
export { downloadFile, type FileMessage, openItem } from './messageFile';
export { InNoticeChannel } from './WebLink';

/** Each type of message and its body. */
export const cards: { readonly [Type in MessageType]: ComponentType<CardProps<Type>> } = {
  'text/plain': RichTextCard,
  'text/markdown': RichTextCard,
  'comment/text-plain': CommentCard,
  'media/image': PhotoCard,
  'media/voice': VoiceCard,
  'media/video': VideoCard,
  'file/regular-file': FileCard,
  'extended/links': LinkCard,
  'extended/card': ExtendedCard,
  'extended/complex-message': MergeForwardCard,
  'text/system': SystemMessageCard,
};

/** The body for whatever type a message says it has. */
export const cardOf = (type: string) =>
  (Object.hasOwn(cards, type) ? cards[type as MessageType] : UnsupportedMessageCard) as ComponentType<
    CardProps<MessageType>
  >;

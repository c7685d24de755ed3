export { BurnAfterReadDetailModal } from './BurnAfterReadDetailModal';
export { burnLeftOver } from './burn';
export type { CardProps } from './card';
export { FileReceiveConfirmModal } from './FileReceiveConfirmModal';
export { cards, MessageBody } from './MessageBody';
export { MessageText } from './MessageText';
export { fileOf } from './messageFile';
export { usePictureSource } from './usePictureSource';
export { InNoticeChannel } from './WebLink';

export { findMedia, isOnDisk, pathFor } from './localFiles';
export type { Destination } from './media';
export { measurePicture, sendChatFile, sendChatImage, sendChatVideo } from './media';
export { hasFolder, tellTooLarge } from './refusals';
export { DownloadTask, UploadTask, uploadDownloadManager } from './uploadDownloadManager';
export { getChannelVideoCover } from './videos';

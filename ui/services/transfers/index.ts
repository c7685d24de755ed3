export { pathFor } from './localFiles';
export { measurePicture, sendChatFile, sendChatImage, sendChatVideo } from './media';
export { DownloadTask, UploadTask, uploadDownloadManager } from './uploadDownloadManager';
export { getChannelVideoCover, getChatMsgVideoCoverInfo, requestVideoUrl } from './videos';

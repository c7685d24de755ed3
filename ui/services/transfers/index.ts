export { DownloadTask, UploadTask, uploadDownloadManager } from './uploadDownloadManager';

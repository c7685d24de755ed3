export { CloudDrivePage } from './CloudDrivePage';
export { DownloadDialog } from './DownloadDialog';

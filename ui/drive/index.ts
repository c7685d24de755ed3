export { CloudDrivePage } from './CloudDrivePage';
export { DownloadDialog } from './DownloadDialog';
export { DriveFilePickerModal } from './DriveFilePickerModal';
export { MoveCopyTreeModal } from './MoveCopyTreeModal';
export { VolumePermissionModal } from './VolumePermissionModal';

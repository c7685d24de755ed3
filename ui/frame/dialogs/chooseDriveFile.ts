export { DriveFilePickerModal as default } from '../../drive';

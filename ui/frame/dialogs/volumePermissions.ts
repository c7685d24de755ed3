export { VolumePermissionModal as default } from '../../drive';

export { DownloadDialog as default } from '../../drive';

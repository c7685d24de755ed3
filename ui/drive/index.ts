export { CloudDrivePage } from './CloudDrivePage';

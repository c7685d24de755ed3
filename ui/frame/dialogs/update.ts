export { ClientUpdateModal as default } from '../../settings';

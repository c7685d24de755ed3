export { ReadUnreadDetailsModal as default } from '../../messages';

export { BurnAfterReadDetailModal as default } from '../../messages/cards';

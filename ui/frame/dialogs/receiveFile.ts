export { FileReceiveConfirmModal as default } from '../../messages/cards';

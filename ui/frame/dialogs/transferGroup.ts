export { GroupOwnerTransferModal as default } from '../../contacts';

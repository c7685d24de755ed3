export { SelectSingleUserModal as default } from '../../contacts';

export { GroupAdministratorAddModal as default } from '../../contacts';

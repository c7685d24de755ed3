export { AddMembersModal as default } from '../../contacts';

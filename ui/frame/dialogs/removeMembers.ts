export { GroupMemberRemoveModal as default } from '../../contacts';

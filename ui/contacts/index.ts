export { UserVisitCardModal } from './card/UserVisitCardModal';
export { ContactsTab } from './directory/ContactsTab';
export { ChannelDetailView, DETAIL_PANEL } from './groups/ChannelDetailView';
export { GroupAdministratorAddModal, GroupMemberRemoveModal, GroupOwnerTransferModal } from './groups/memberDialogs';
export { AddMembersModal, ChoosePeopleModal, CreateChatModal } from './picker/ContactsSelectModal';
export { SelectSingleUserModal } from './picker/SelectSingleUserModal';

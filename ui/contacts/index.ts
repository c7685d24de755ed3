export { ContactsTabWrapper } from './ContactsTabWrapper';
export { UserVisitCardModal } from './card/UserVisitCardModal';
export { ChannelDetailView } from './groups/ChannelDetailView';

export { ContactsTabWrapper } from './ContactsTabWrapper';
export { ChannelDetailView } from './groups/ChannelDetailView';

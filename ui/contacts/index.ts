export { ContactsTabWrapper } from './ContactsTabWrapper';

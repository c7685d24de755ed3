export { ChatHistorySearchModal as default } from '../../search';

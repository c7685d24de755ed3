export { ConversationColumn } from './Master';

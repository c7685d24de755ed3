export { ConversationColumn } from './ConversationColumn';

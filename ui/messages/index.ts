export { ChatTabView } from './ChatTabView';

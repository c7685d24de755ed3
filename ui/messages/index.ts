export { ChatTabView } from './ChatTabView';
export { ReadUnreadDetailsModal } from './receipts/ReadUnreadDetailsModal';

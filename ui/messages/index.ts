export { ChatTabView } from './ChatTabView';
export { ReadUnreadDetailsModal } from './receipts/ReadUnreadDetailsModal';
export { CommentDetailModal } from './replies/CommentDetailModal';

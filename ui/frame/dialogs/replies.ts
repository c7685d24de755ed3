export { CommentDetailModal as default } from '../../messages';

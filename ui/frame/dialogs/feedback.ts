export { FeedbackModal as default } from '../../settings';

export { ChatFooter, type ChatFooterView } from './footer/ChatFooter';

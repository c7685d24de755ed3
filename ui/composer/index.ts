export { ChatFooter, type ChatFooterView } from './footer/ChatFooter';
export { ForwardModal } from './forward/ForwardModal';
export { ServiceAccounts } from './services/ServiceAccounts';

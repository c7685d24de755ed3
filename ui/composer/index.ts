export { ChatFooter, type ChatFooterView } from './footer/ChatFooter';
export { ForwardModal } from './forward/ForwardModal';
export { ServiceNumberWraper } from './services/ServiceNumberWraper';

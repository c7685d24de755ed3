export { ScreenCaptureView } from './capture/ScreenCaptureView';
export { ChatFooter, type ChatFooterView } from './footer/ChatFooter';

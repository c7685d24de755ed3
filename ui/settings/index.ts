export { AppSettingPage } from './AppSettingPage';
export { ContactUsModal } from './ContactUsModal';
export { FeedbackModal } from './FeedbackModal';
export { CheckUpdateWindow } from './updates/CheckUpdateWindow';
export { ClientUpdateModal } from './updates/ClientUpdateModal';

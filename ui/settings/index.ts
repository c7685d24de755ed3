export { AppSettingPage } from './AppSettingPage';
export { AppSettingsWindow } from './AppSettingsWindow';
export { CheckUpdateWindow } from './CheckUpdateWindow';
export { ContactUsModal } from './ContactUsModal';
export { FeedbackModal } from './FeedbackModal';

export { AppSettingPage } from './AppSettingPage';
export { AppSettingsWindow } from './AppSettingsWindow';
export { CheckUpdateWindow } from './CheckUpdateWindow';

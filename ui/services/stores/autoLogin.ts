import { AUTO_LOGIN_INFO, type AutoLoginInfo } from '../../../shared/records';
import { EncryptedStore, SettingsStore } from './settingsStore';

const SWITCH = 'automatic_login_state_key';

/** On until it is switched off. */
export const getAutoLoginState = () => SettingsStore.getData(SWITCH) !== false;

export const saveAutoLoginInfo = (info: AutoLoginInfo) => EncryptedStore.setData(AUTO_LOGIN_INFO, info);
/** Nothing while the switch is off: earlier versions left a record then, maybe somebody else's. */
export const getAutoLoginInfo = () =>
  getAutoLoginState() ? (EncryptedStore.getData(AUTO_LOGIN_INFO) as AutoLoginInfo | undefined) : undefined;
export const clearAutoLoginInfo = () => EncryptedStore.deleteData(AUTO_LOGIN_INFO);

/** Whoever would have been signed in is forgotten. */
export function saveAutoLoginState(isOn: boolean) {
  SettingsStore.setData(SWITCH, isOn);
  clearAutoLoginInfo();
}

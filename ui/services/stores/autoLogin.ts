import { AUTO_LOGIN_INFO, type AutoLoginInfo } from '../../../shared/records';
import { EncryptedStore, SettingsStore } from './settingsStore';

const SWITCH = 'automatic_login_state_key';

/** On until it is switched off. */
export const getAutoLoginState = () => SettingsStore.getData(SWITCH) !== false;

export const saveAutoLoginInfo = (info: AutoLoginInfo) => EncryptedStore.setData(AUTO_LOGIN_INFO, info);
/** Nothing while the switch is off: what earlier versions left then may be somebody else's. */
export const getAutoLoginInfo = () =>
  getAutoLoginState() ? (EncryptedStore.getData(AUTO_LOGIN_INFO) as AutoLoginInfo | undefined) : undefined;
export const clearAutoLoginInfo = () => EncryptedStore.deleteData(AUTO_LOGIN_INFO);

/** Switched off, it also forgets whom it would sign in. */
export function saveAutoLoginState(isOn: boolean) {
  SettingsStore.setData(SWITCH, isOn);
  if (!isOn) clearAutoLoginInfo();
}

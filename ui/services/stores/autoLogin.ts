import type { OAuthToken, UserProfile } from '../../../shared/records';
import { EncryptedStore, SettingsStore } from './settingsStore';

/** What signs a user in again at the next start. */
export interface AutoLoginInfo {
  authInfo: OAuthToken;
  profile: UserProfile;
}

const SWITCH = 'automatic_login_state_key';
const INFO = 'automatic_login_token_info_key';

/** On until it is switched off. */
export const getAutoLoginState = () => SettingsStore.getData(SWITCH) !== false;

export const saveAutoLoginInfo = (info: AutoLoginInfo) => EncryptedStore.setData(INFO, info);
/** Nothing while the switch is off: what earlier versions left then may be somebody else's. */
export const getAutoLoginInfo = () =>
  getAutoLoginState() ? (EncryptedStore.getData(INFO) as AutoLoginInfo | undefined) : undefined;
export const clearAutoLoginInfo = () => EncryptedStore.deleteData(INFO);

/** Switched off, it also forgets whom it would sign in. */
export function saveAutoLoginState(isOn: boolean) {
  SettingsStore.setData(SWITCH, isOn);
  if (!isOn) clearAutoLoginInfo();
}

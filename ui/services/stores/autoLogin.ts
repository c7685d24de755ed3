import type { OAuthToken, UserProfile } from '../../../shared/records';
import { EncryptedStore, SettingsStore } from './settingsStore';

/** What signs a user in again at the next start. */
export interface AutoLoginInfo {
  authInfo: OAuthToken;
  profile: UserProfile;
}

const SWITCH = 'automatic_login_state_key';
const INFO = 'automatic_login_token_info_key';

export const saveAutoLoginState = (isOn: boolean) => SettingsStore.setData(SWITCH, isOn);
/** On until it is switched off. */
export const getAutoLoginState = () => SettingsStore.getData(SWITCH) !== false;

export const saveAutoLoginInfo = (info: AutoLoginInfo) => EncryptedStore.setData(INFO, info);
export const getAutoLoginInfo = () => EncryptedStore.getData(INFO) as AutoLoginInfo | undefined;
export const clearAutoLoginInfo = () => EncryptedStore.deleteData(INFO);

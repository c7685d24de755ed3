import { bind } from './passport';
import { refresh } from './renewal';
import { init } from './start';
import { session } from './state';
import { isExpired } from './tokens';

export {
  getCloudDiskDownloadFullDir,
  getFileDownloadFullDir,
  getImageDownloadFullDir,
  getInitContactsDBLastTime,
  getMyLocalConfig,
  getMyLocalTenantConfig,
  getPcMainTabLastTime,
  setMyLocalConfig,
  setMyLocalTenantConfig,
  type TenantConfig,
  updateInitContactsDBLastTime,
} from './configs';
export {
  deviceCheck,
  deviceManagement,
  getDeviceRegisterCode,
  getDeviceRegisterInfo,
  registerDevice,
  unbindingRegisterDevice,
} from './devices';
export type {
  ContactServiceCategory,
  DeviceRegisterInfo,
  QrLoginState,
  UpgradeCheckResult,
} from './endpoints';
export { changeCurrentEnterprise, EnterpriseError, followEnterprise, setSignedInData, signedIn } from './enterprise';
export {
  getCurrentEnterprise,
  getCurrentTenant,
  getLocalStorageKeySuffix,
  getMachineId,
  getMyProfile,
  getToken,
  getUid,
  setMachineId,
} from './identity';
export { findPasswordFault, isPasswordRefused, isStrong, passwordRefusalKey } from './newPassword';
export {
  bindEnterprise,
  checkQrCodeState,
  getProfile,
  getWebViewScript,
  keepBinding,
  resetPassword,
  retrieveQrCode,
  retrieveSmsCode,
  unbindEnterprise,
} from './passport';
export { autoLoginRefreshToken, endTries } from './renewal';
export { getRoute } from './route';
export { signOut, startAnew } from './signOut';
export { type BoundEnterpriseInfo, setSession } from './state';
export {
  checkClientConfig,
  checkSetQuickAuthFilter,
  getLocalTabMenus,
  getServiceContacts,
  getTabMenus,
} from './tenant';
export { type LoginType, requestToken, type TokenRequestError } from './tokens';
export { useSession } from './useSession';

/** Who is signed in on this page, and where. The four operations are its own as their names alone say too little. */
export const AuthorizationManager = Object.assign(session, { init, refresh, isExpired, bind });

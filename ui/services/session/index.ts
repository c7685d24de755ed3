import * as configs from './configs';
import * as devices from './devices';
import * as enterprise from './enterprise';
import * as identity from './identity';
import * as passport from './passport';
import * as renewal from './renewal';
import * as route from './route';
import * as signOut from './signOut';
import * as start from './start';
import { session, setSession } from './state';
import * as tenant from './tenant';
import * as tokens from './tokens';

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
  type UserConfig,
  updateInitContactsDBLastTime,
} from './configs';
export {
  type DeviceRegisterForm,
  deviceCheck,
  deviceManagement,
  getDeviceRegisterCode,
  getDeviceRegisterInfo,
  registerDevice,
  unbindingRegisterDevice,
} from './devices';
export type {
  ClientConfig,
  ContactServiceCategory,
  DeviceRegisterInfo,
  DeviceState,
  QrLoginState,
  UpgradeCheckResult,
} from './endpoints';
export { changeCurrentEnterprise, followEnterprise, PCErorr, setSignedInData, signedIn } from './enterprise';
export {
  getCurrentEnterprise,
  getCurrentTenant,
  getLocalSotrageKeySuffix,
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
  resetPwd,
  retrieveQrCode,
  retrieveSmsCode,
  unbindEnterprise,
} from './passport';
export { autoLoginRefreshToken } from './renewal';
export { getRoute } from './route';
export { signOut } from './signOut';
export { type BoundEnterpriseInfo, setSession } from './state';
export {
  checkClientConfig,
  checkSetQuickAuthFilter,
  getLocalTabMenus,
  getServiceContacts,
  getTabMenus,
} from './tenant';
export { type LoginType, requestToken, type TokenRequestError } from './tokens';
export { type SessionView, useSession } from './useSession';

/** All that a page knows and does about the signed-in user: the fields of `session`, and every operation on them. */
export const AouthorizationManager = Object.assign(session, {
  setSession,
  ...identity,
  ...configs,
  ...route,
  ...tokens,
  ...renewal,
  ...passport,
  ...tenant,
  ...devices,
  ...enterprise,
  ...signOut,
  ...start,
});

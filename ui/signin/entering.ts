import type { Enterprise, UserProfile } from '../../shared/records';
import { logger } from '../services/logger';
import { AouthorizationManager } from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { checkShowMultiEnterprise } from './enterprise/enterpriseRule';

/** The device states that a sign-in goes on with; whatever else the server says keeps this machine out. */
export const USABLE = 1;
export const UNREGISTERED = 0;

/** Takes the user into an enterprise and asks whether this machine may be used there. Fails where nobody says. */
export async function enterEnterprise(profile: UserProfile, enterprise: Enterprise) {
  AouthorizationManager.setSignedInData(profile, enterprise);
  let state = -1;
  try {
    const reply = await AouthorizationManager.deviceManagement();
    if (!reply) throw new Error('no token');
    return (state = reply.state);
  } finally {
    // The next sign-in offers the choice again.
    if (state !== USABLE && state !== UNREGISTERED) LocalStoreManager.clearUserLastSelectedEnterpriseId();
  }
}

/**
 * Hands the session to the back end, which puts the main frame in the place of these pages. Before that is kept what
 * brings the user back here at the next start; a refusal takes it away again.
 */
export async function handOver() {
  const { token, profile, currentEnterprise } = AouthorizationManager;
  LocalStoreManager.saveUserLastSelectedEnterpriseId(currentEnterprise);
  if (token && profile && LocalStoreManager.getAutoLoginState())
    LocalStoreManager.saveAutoLoginInfo({ authInfo: token, profile });
  try {
    await AouthorizationManager.signedIn();
  } catch (error) {
    LocalStoreManager.clearUserLastSelectedEnterpriseId();
    LocalStoreManager.clearAutoLoginInfo();
    throw error;
  }
}

/** Leaves the login form to start from nothing. */
function forgetSession(reason: unknown) {
  logger.error('auto login fail:', reason);
  LocalStoreManager.clearAutoLoginInfo();
  AouthorizationManager.setSession({ token: undefined, profile: undefined, currentEnterprise: '' });
  return false;
}

/** Takes over the session of the last start; false where there is none to go on with. */
export function restoreSession() {
  const { authInfo: token, profile } = LocalStoreManager.getAutoLoginInfo() ?? {};
  AouthorizationManager.setSession({ token, profile }); // the last enterprise is kept under the profile's id
  AouthorizationManager.setSession({
    currentEnterprise: LocalStoreManager.getUserLastSelectedEnterpriseId() ?? '',
  });
  if (token && AouthorizationManager.currentEnterprise) return true;
  return forgetSession('access_token、enterpriseId至少有一个为null');
}

const RENEWABLE_MS = 30 * 24 * 60 * 60 * 1000;

/** Signs in with the restored session, without a question; false where the user has to do it by hand. */
export async function autoLogin() {
  const trace = (...steps: unknown[]) => logger.warn(`2505AutoLogin-${AouthorizationManager.getMachineId()}`, ...steps);
  const { creationDate = 0, expiresIn = 0 } = AouthorizationManager.token ?? {};
  const age = Date.now() - creationDate;
  const isValid = age < expiresIn;
  trace('start, token valid:', isValid);
  try {
    if (!isValid && !(age < RENEWABLE_MS && (await AouthorizationManager.autoLoginRefreshToken())))
      return forgetSession('access_token无效');

    const profile = await AouthorizationManager.autoLoginGetProfile();
    const { defaultEnterprise } = profile ? checkShowMultiEnterprise(profile) : {};
    if (!profile || !defaultEnterprise) return forgetSession('没有默认的登录租户');

    const state = await enterEnterprise(profile, defaultEnterprise);
    trace('device state:', state);
    if (state !== USABLE) return forgetSession('updateCurrentTenantInfo 失败');
    await handOver();
    return true;
  } catch (error) {
    return forgetSession(error);
  }
}

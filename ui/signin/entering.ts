import type { Enterprise, UserProfile } from '../../shared/records';
import { RequestError } from '../services/http/requests';
import { logger } from '../services/logger';
import {
  AuthorizationManager,
  autoLoginRefreshToken,
  deviceManagement,
  endTries,
  getMachineId,
  getProfile,
  getRoute,
  setSession,
  setSignedInData,
  signedIn,
} from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { checkShowMultiEnterprise } from './enterprise/enterpriseRule';

/** The device states with which a sign-in continues; with any other this machine isn't let in. */
export const USABLE = 1;
export const UNREGISTERED = 0;

/** Asks the current enterprise whether this machine may be used there. */
function askForDevice() {
  const reply = deviceManagement();
  reply.catch(() => {}); // handled where the reply is awaited
  return { place: place(), reply };
}
const place = () => `${AuthorizationManager.currentEnterprise} ${getRoute().tilo?.base_url}`;

/**
 * Enters an enterprise and answers its state for this machine. Throws if the server doesn't give one. `early` is a
 * request that was sent before the enterprise was certain; it counts if it went to the right one.
 */
export async function enterEnterprise(
  profile: UserProfile,
  enterprise: Enterprise,
  early?: ReturnType<typeof askForDevice>,
) {
  setSignedInData(profile, enterprise);
  const reply = await (early?.place === place() ? early : askForDevice()).reply;
  if (!reply) throw new Error('no token');
  // The next sign-in asks for the enterprise again.
  if (reply.state !== USABLE && reply.state !== UNREGISTERED) LocalStoreManager.clearUserLastSelectedEnterpriseId();
  return reply.state;
}

/**
 * Hands the session to the back end, which replaces these pages by the main frame. What the next start needs to sign in
 * by itself is stored before, and removed again if the back end refuses.
 */
export async function handOver() {
  const { token, profile, currentEnterprise } = AuthorizationManager;
  LocalStoreManager.saveUserLastSelectedEnterpriseId(currentEnterprise);
  if (token && profile && LocalStoreManager.getAutoLoginState())
    LocalStoreManager.saveAutoLoginInfo({ authInfo: token, profile });
  try {
    await signedIn();
  } catch (error) {
    LocalStoreManager.clearUserLastSelectedEnterpriseId();
    LocalStoreManager.clearAutoLoginInfo();
    throw error;
  }
}

/**
 * Clears the current session, so that the user can sign in by hand. The stored session stays: the next start of the
 * program tries it again.
 */
export const leaveSession = () => setSession({ token: undefined, profile: undefined, currentEnterprise: '' });

function forgetSession(reason: unknown) {
  logger.error('auto login fail:', reason);
  LocalStoreManager.clearAutoLoginInfo();
  leaveSession();
  return 'out' as const;
}

/** Restores the session of the last start; false if none is stored. */
export function restoreSession() {
  const { authInfo: token, profile } = LocalStoreManager.getAutoLoginInfo() ?? {};
  setSession({ token, profile }); // first, because the last enterprise is stored under the profile's id
  setSession({
    currentEnterprise: LocalStoreManager.getUserLastSelectedEnterpriseId() ?? '',
  });
  if (token && AuthorizationManager.currentEnterprise) return true;
  forgetSession('access_token、enterpriseId至少有一个为null');
  return false;
}

const RENEWABLE_MS = 30 * 24 * 60 * 60 * 1000;

/**
 * Whether the request failed without a server's verdict on the session. A refused token is none unless its renewal was
 * refused, too.
 */
const isUndecided = (error: unknown) =>
  error instanceof RequestError && !AuthorizationManager.end && (error.status === 401 || !error.isRefusal);

/**
 * Signs in with the restored session, without asking anything; it can be given up until it calls `commit`. 'out': the
 * session is invalid and removed, the user has to sign in by hand. `trouble`: the servers couldn't be asked, and the
 * session is kept.
 */
export async function autoLogin(signal: AbortSignal, commit: () => void): Promise<'in' | 'out' | { trouble: unknown }> {
  const trace = (...steps: unknown[]) => logger.warn(`2505AutoLogin-${getMachineId()}`, ...steps);
  const { creationDate = 0, expiresIn = 0 } = AuthorizationManager.token ?? {};
  const age = Date.now() - creationDate;
  const isValid = age < expiresIn;
  trace('start, token valid:', isValid);
  try {
    const isUsable = isValid || (age < RENEWABLE_MS && (await autoLoginRefreshToken()));
    signal.throwIfAborted();
    if (!isUsable) return forgetSession('access_token无效');

    const early = askForDevice();
    const profile = await getProfile();
    signal.throwIfAborted();
    setSession({ profile });
    const { defaultEnterprise } = checkShowMultiEnterprise(profile);
    if (!defaultEnterprise) return forgetSession('没有默认的登录租户');

    const state = await enterEnterprise(profile, defaultEnterprise, early);
    signal.throwIfAborted();
    trace('device state:', state);
    if (state !== USABLE) return forgetSession('updateCurrentTenantInfo 失败');
    commit();
    await handOver();
    return 'in';
  } catch (error) {
    if (signal.aborted) return { trouble: error };
    if (!isUndecided(error)) return forgetSession(error);
    endTries(); // whoever started this tries again, and says so
    return { trouble: error };
  }
}

import type { Enterprise, UserProfile } from '../../shared/records';
import { RequestError } from '../services/http/requests';
import { logger } from '../services/logger';
import {
  AouthorizationManager,
  autoLoginRefreshToken,
  deviceManagement,
  getMachineId,
  getProfile,
  getRoute,
  setSession,
  setSignedInData,
  signedIn,
} from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { checkShowMultiEnterprise } from './enterprise/enterpriseRule';

/** The device states that a sign-in goes on with; whatever else the server says keeps this machine out. */
export const USABLE = 1;
export const UNREGISTERED = 0;

/** Asks the enterprise of the session whether this machine may be used there. */
function askForDevice() {
  const reply = deviceManagement();
  reply.catch(() => {}); // whoever waits for it hears of it
  return { place: place(), reply };
}
const place = () => `${AouthorizationManager.currentEnterprise} ${getRoute().tilo?.base_url}`;

/**
 * Takes the user into an enterprise and answers whether this machine may be used there. Fails where nobody says.
 * `early` was asked before it was known where the user belongs.
 */
export async function enterEnterprise(
  profile: UserProfile,
  enterprise: Enterprise,
  early?: ReturnType<typeof askForDevice>,
) {
  setSignedInData(profile, enterprise);
  const reply = await (early?.place === place() ? early : askForDevice()).reply;
  if (!reply) throw new Error('no token');
  // The next sign-in offers the choice again.
  if (reply.state !== USABLE && reply.state !== UNREGISTERED) LocalStoreManager.clearUserLastSelectedEnterpriseId();
  return reply.state;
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
    await signedIn();
  } catch (error) {
    LocalStoreManager.clearUserLastSelectedEnterpriseId();
    LocalStoreManager.clearAutoLoginInfo();
    throw error;
  }
}

/** Leaves the login form to start from nothing; the next start of the program tries the stored session again. */
export const leaveSession = () => setSession({ token: undefined, profile: undefined, currentEnterprise: '' });

function forgetSession(reason: unknown) {
  logger.error('auto login fail:', reason);
  LocalStoreManager.clearAutoLoginInfo();
  leaveSession();
  return 'out' as const;
}

/** Takes over the session of the last start; false where there is none to go on with. */
export function restoreSession() {
  const { authInfo: token, profile } = LocalStoreManager.getAutoLoginInfo() ?? {};
  setSession({ token, profile }); // the last enterprise is kept under the profile's id
  setSession({
    currentEnterprise: LocalStoreManager.getUserLastSelectedEnterpriseId() ?? '',
  });
  if (token && AouthorizationManager.currentEnterprise) return true;
  forgetSession('access_token、enterpriseId至少有一个为null');
  return false;
}

const RENEWABLE_MS = 30 * 24 * 60 * 60 * 1000;

/** No server has said anything about this session. */
const isUnanswered = (error: unknown) =>
  error instanceof RequestError &&
  !AouthorizationManager.isRefreshTokenFailed &&
  (error.status === -1 || error.status === 401 || error.status >= 500);

/**
 * Signs in with the restored session, without a question. "out": the user has to do it by hand, and the session is
 * forgotten; `trouble`: the servers couldn't be asked, and it is kept.
 */
export async function autoLogin(signal: AbortSignal): Promise<'in' | 'out' | { trouble: unknown }> {
  const trace = (...steps: unknown[]) => logger.warn(`2505AutoLogin-${getMachineId()}`, ...steps);
  const { creationDate = 0, expiresIn = 0 } = AouthorizationManager.token ?? {};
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
    const { defaultEnterprise } = checkShowMultiEnterprise(profile);
    if (!defaultEnterprise) return forgetSession('没有默认的登录租户');

    const state = await enterEnterprise(profile, defaultEnterprise, early);
    signal.throwIfAborted();
    trace('device state:', state);
    if (state !== USABLE) return forgetSession('updateCurrentTenantInfo 失败');
    await handOver();
    return 'in';
  } catch (error) {
    return signal.aborted || isUnanswered(error) ? { trouble: error } : forgetSession(error);
  }
}

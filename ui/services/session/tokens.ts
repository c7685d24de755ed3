import { desktop } from '../../../desktop/page';
import type { OAuthToken } from '../../../shared/records';
import { eventBus } from '../eventBus';
import { ExceptionReporter } from '../exceptionReporter';
import { exchange, type RestReply } from '../http/requests';
import { logger } from '../logger';
import { getAutoLoginInfo, getAutoLoginState, saveAutoLoginInfo } from '../stores/autoLogin';
import { UsageStatistics } from '../usageStatistics';
import { encryptRSA } from '../utils/rsa';
import { setMyLocalTenantConfig } from './configs';
import { passport, type TokenReply, tenantPassport } from './endpoints';
import { getBindedUrl } from './identity';
import { getCurrentTenantPassportBaseUrl } from './route';
import { session, setSession } from './state';

export type LoginType = 'password' | 'verifyCode' | 'qrcode';

/** Why there is no token. The two limits come as the passport wrote them into its headers. */
export interface TokenRequestError {
  errorCode:
    | 'wrongAccount'
    | 'wrongAccountExceed'
    | 'loginPasswordExpired'
    | 'parameterException'
    | 'abnormalNetworkOrServiceAccess'
    | 'netTimeout'
    | 'defaultLoginError'
    | 'unknownError';
  /** Attempts left. */
  limitRemaining?: string;
  /** Seconds until the next attempt. */
  retryTimeLimit?: string;
}

/** Only the deployment's own passport reads passwords under its key. */
export const isEncryptedHere = () => getBindedUrl().includes(desktop.facts.settings.passportUrl);

/** Nothing where the password is too long for the key. */
export const passwordEncryptRSA = (password: string) =>
  encryptRSA(`${password}:${Date.now()}`, desktop.facts.settings.passwordKey);

/** An account name as the bound organisation knows it. */
function fullName(name: string) {
  const mail = session.bindEnterpriseInfo?.mail;
  return mail && !name.includes('@') && !/^1\d{10}$/.test(name) ? name + mail : name;
}

function errorCodeOf({ status, headers, failure, data = {} }: RestReply<TokenReply>): TokenRequestError['errorCode'] {
  if (failure === 'unknownHost') return 'abnormalNetworkOrServiceAccess';
  if (failure === 'timeout') return 'netTimeout';
  if (failure || status >= 500) return 'defaultLoginError';
  if (status === 401) return 'parameterException';
  if (status === 423) return 'wrongAccountExceed';
  if (status !== 400) return 'unknownError';
  if (data.code === '1009') return 'wrongAccountExceed';
  if (data.error === 'invalid_grant' || (data.error === 'invalid_request' && data.code === '1002'))
    return 'wrongAccount';
  return headers['x-failure-error'] === 'PASSWORD_EXPIRED' ? 'loginPasswordExpired' : 'unknownError';
}

/** The token of a successful reply is the session's from now on. */
function keepToken({ status, data }: RestReply<TokenReply>) {
  if (status !== 200 || !data?.access_token) return undefined;
  const token: OAuthToken = {
    access_token: `Bearer ${data.access_token}`,
    refresh_token: data.refresh_token ?? '',
    creationDate: Date.now(),
    expiresIn: data.expires_in ?? 0,
  };
  setSession({ token });
  return token;
}

/** Signs in with a password, an SMS code, or the one-time password of a scanned QR code. It never fails. */
export async function requestToken(
  name: string,
  secret: string,
  type: LoginType,
): Promise<OAuthToken | TokenRequestError> {
  setSession({ isRefreshTokenFailed: false, token: undefined });
  const encrypted = type === 'password' && isEncryptedHere() && passwordEncryptRSA(secret);
  const reply = await exchange(passport.token(fullName(name), encrypted ? `E0:${encrypted}` : secret));
  const token = keepToken(reply);
  if (token) return token;
  const errorCode = errorCodeOf(reply);
  logger.error('no token:', errorCode, reply.status, reply.data?.code ?? reply.failure ?? '');
  return {
    errorCode,
    limitRemaining: reply.headers['x-rate-limit-remaining'],
    retryTimeLimit: reply.headers['x-rate-limit-retry-after-seconds'],
  };
}

/** Keeps the record that signs in at the next start up to date; without a profile the one in it stays. */
export function saveAgainAutoLoginInfo(token?: OAuthToken, profile = getAutoLoginInfo()?.profile) {
  if (token && profile && getAutoLoginState()) saveAutoLoginInfo({ authInfo: token, profile });
}

let isRefreshing = false;

/**
 * Renews the token: status 200 once it is there. One at a time: whoever comes meanwhile hears -1 at once. A refusal,
 * like any other failure, ends the session.
 */
export async function refresh(): Promise<{ status?: number }> {
  UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'refreshToken' });
  if (!session.token?.refresh_token || isRefreshing) return { status: -1 };
  isRefreshing = true;
  try {
    return { status: await renew(session.token.refresh_token) };
  } finally {
    isRefreshing = false;
  }
}

/** Every renewal leaves a trace: without one nobody could tell why a session has ended. */
async function requestRenewal(refreshToken: string, timeoutMs: number | null) {
  const address = `${getCurrentTenantPassportBaseUrl()}/oauth2.0/token`;
  const reply = await exchange(tenantPassport.renewal(refreshToken, timeoutMs));
  const { status, data, failure } = reply;
  logger.warn('token renewal:', address, status, failure ?? '');
  ExceptionReporter.sendException({
    errorUrl: failure ? `刷新tocken请求失败 ${address}` : `刷新tocken请求 ${address}`,
    errorInfo: { status, failure, res: data },
  });
  return reply;
}

async function renew(refreshToken: string) {
  const reply = await requestRenewal(refreshToken, null);
  const { status, data } = reply;
  const token = keepToken(reply);
  if (token) {
    // During a sign-in there is no user yet whose enterprise could keep the address.
    if (data?.passport_url && session.profile) setMyLocalTenantConfig('passport20BaseUrl', data.passport_url);
    saveAgainAutoLoginInfo(token, session.profile);
    desktop.tell('tokenRefreshed', token);
    return 200;
  }
  if (status === 400) {
    setSession({ isRefreshTokenFailed: true, token: undefined });
    desktop.tell('refreshTokenFailed');
    UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'logoutForTokenFailed' });
    void UsageStatistics.sendLocalPv();
  }
  eventBus.emit('forceSignOut', { message: 'loginInformationInvalid' });
  return status === 400 ? undefined : -1;
}

/** Renews the stored token of an automatic sign-in; nothing where that fails, and then the login form is shown. */
export async function autoLoginRefreshToken() {
  const token = keepToken(await requestRenewal(session.token?.refresh_token ?? '', 30_000));
  saveAgainAutoLoginInfo(token, session.profile);
  return token;
}

/** False without a token: nothing that could be renewed. */
export const isExpired = () => {
  const { creationDate = 0, expiresIn = 0 } = session.token ?? {};
  return Boolean(creationDate && expiresIn) && creationDate + expiresIn < Date.now();
};

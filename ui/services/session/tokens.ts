import { desktop } from '../../../desktop/page';
import { type OAuthToken, toToken } from '../../../shared/records';
import { exchange, type RestReply, refusalOf } from '../http/requests';
import { logger } from '../logger';
import { passport } from './endpoints';
import { getBoundUrl } from './identity';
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
    | 'networkTimeout'
    | 'loginFailed'
    | 'unknownError';
  /** Attempts left. */
  limitRemaining?: string;
  /** Seconds until the next attempt. */
  retryTimeLimit?: string;
}

/** Only the deployment's own passport reads passwords under its key. */
export const isEncryptedHere = () => getBoundUrl().includes(desktop.facts.settings.passportUrl);

/** Nothing where the password is too long for the key. */
export const passwordEncryptRSA = (password: string) =>
  desktop.call('encryptRSA', { text: `${password}:${Date.now()}`, key: desktop.facts.settings.passwordKey });

/** An account name as the bound organisation knows it. */
function fullName(name: string) {
  const mail = session.bindEnterpriseInfo?.mail;
  return mail && !name.includes('@') && !/^1\d{10}$/.test(name) ? name + mail : name;
}

function errorCodeOf(reply: RestReply): TokenRequestError['errorCode'] {
  const { status, headers, failure } = reply;
  const { error, ...refusal } = refusalOf(reply);
  const code = Number(refusal.code);
  if (failure === 'unknownHost') return 'abnormalNetworkOrServiceAccess';
  if (failure === 'timeout') return 'networkTimeout';
  if (status === 401) return 'parameterException';
  if (status === 423) return 'wrongAccountExceed';
  if (status !== 400) return 'loginFailed'; // no verdict on the account
  if (code === 1009) return 'wrongAccountExceed';
  if (error === 'invalid_grant' || (error === 'invalid_request' && code === 1002)) return 'wrongAccount';
  return headers['x-failure-error'] === 'PASSWORD_EXPIRED' ? 'loginPasswordExpired' : 'unknownError';
}

async function askForToken(name: string, secret: string, type: LoginType) {
  const encrypted = type === 'password' && isEncryptedHere() && (await passwordEncryptRSA(secret));
  return exchange(passport.token(fullName(name), encrypted ? `E0:${encrypted}` : secret));
}

/** Whether the passport lets somebody in with this password; the session stays as it is. */
export const isPasswordOf = async (name: string, password: string) =>
  (await askForToken(name, password, 'password')).hasAgreed;

/**
 * Signs in with a password, an SMS code, or the one-time password of a scanned QR code. It never fails. Whoever was here
 * before has left: their profile and enterprise don't go with another token.
 */
export async function requestToken(
  name: string,
  secret: string,
  type: LoginType,
): Promise<OAuthToken | TokenRequestError> {
  setSession({ end: undefined, token: undefined, profile: undefined, currentEnterprise: '' });
  const reply = await askForToken(name, secret, type);
  const token = toToken(reply.answer);
  if (token) {
    setSession({ token });
    return token;
  }
  const errorCode = errorCodeOf(reply);
  logger.error('no token:', errorCode, reply.status, refusalOf(reply).code ?? reply.failure ?? '');
  return {
    errorCode,
    limitRemaining: reply.headers['x-rate-limit-remaining'],
    retryTimeLimit: reply.headers['x-rate-limit-retry-after-seconds'],
  };
}

/** False without a token: nothing that could be renewed. */
export const isExpired = () => {
  const { creationDate = 0, expiresIn = 0 } = session.token ?? {};
  return Boolean(creationDate && expiresIn) && creationDate + expiresIn < Date.now();
};

import { AouthorizationManager, type LoginType, type TokenRequestError } from '../services/session';
import type { MessageKey, TextLookup } from '../texts';

type Failure = TokenRequestError & { type: LoginType };
type Row = [applies: (failure: Failure) => unknown, key: MessageKey];

const is = (errorCode: Failure['errorCode'], type?: LoginType) => (failure: Failure) =>
  failure.errorCode === errorCode && (!type || failure.type === type);
const isLocked = is('wrongAccountExceed');

/** The message for a login that got no token: the first row that applies. */
const rows: Row[] = [
  [() => !navigator.onLine, 'client_network_disconnect'],
  [is('abnormalNetworkOrServiceAccess'), 'abnormalNetworkOrServiceAccess'],
  [is('netTimeout'), 'netTimeout'],
  [is('parameterException'), 'login_parameter_exception'],
  [failure => isLocked(failure) && Number(failure.retryTimeLimit) > 60, 'wrongAccountExceedByMin'],
  [failure => isLocked(failure) && failure.retryTimeLimit, 'wrongAccountExceedBySec'],
  [isLocked, 'wrongAccountLocked'],
  [is('loginPasswordExpired', 'password'), 'login_password_expired'],
  [failure => is('wrongAccount', 'password')(failure) && failure.limitRemaining, 'wrongAccount'],
  [is('wrongAccount', 'password'), 'wrongAccountOrPass'],
  [failure => is('wrongAccount', 'verifyCode')(failure) && failure.limitRemaining, 'quickLoginCodeError'],
  [is('wrongAccount', 'verifyCode'), 'quickLoginError'],
  [({ type }) => type === 'qrcode', 'qr_login_fail'],
  [is('defaultLoginError'), 'defaultLoginError'],
];

/** Whether the account or its password is wrong, and not the network or a server. */
export const isOwnFault = ({ errorCode }: TokenRequestError) =>
  errorCode === 'wrongAccount' || errorCode === 'wrongAccountExceed' || errorCode === 'loginPasswordExpired';

/** `otherwise` is said of a refusal that isn't in the table. */
export function tokenFailureText(
  text: TextLookup,
  failure: TokenRequestError,
  type: LoginType,
  otherwise: MessageKey = 'defaultLoginError',
) {
  const [, key = otherwise] = rows.find(([applies]) => applies({ ...failure, type })) ?? [];
  const seconds = Number(failure.retryTimeLimit);
  const time = seconds > 60 ? Math.ceil(seconds / 60) : seconds;
  return text(key, { time, limit: failure.limitRemaining } as object);
}

const busyServer =
  /remaining connection slots are reserved for non-replication superuser connections|too many clients already/;

/** The message for a request that has failed while the user was waiting. */
export function requestFailureKey(error: unknown): MessageKey {
  const reason = error instanceof Error ? error.message : String(error);
  if (!navigator.onLine) return 'client_network_disconnect';
  if (AouthorizationManager.end?.reason) return AouthorizationManager.end.reason;
  if (busyServer.test(reason)) return 'service_busy';
  if (reason.includes('Failed to fetch')) return 'abnormalNetworkOrServiceAccess';
  return reason.includes('timeout') ? 'netTimeout' : 'requestFail';
}

const deviceRefusals: Readonly<Record<number, MessageKey>> = {
  2: 'deviceDisableMessage',
  3: 'deviceInReviewMessage',
  4: 'deviceRejected',
  5: 'deviceBlackMessage',
};

export const deviceRefusalText = (text: TextLookup, state: number, enterprise = '') =>
  text(deviceRefusals[state] ?? 'deviceErrorMessage', { enterprise } as object);

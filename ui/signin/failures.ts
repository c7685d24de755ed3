/*
 * Chooses the message for a failed sign-in. A refused token goes through `rows`, where the order
 * decides; a thrown error goes through `requestFailureKey`, which searches its text; a device
 * state is looked up by number. For the first two, being offline outranks whatever was reported.
 * Each way ends in a general message, so an unknown failure still gets words.
 */
import { AuthorizationManager, type LoginType, type TokenRequestError } from '../services/session';
import type { MessageKey, TextLookup } from '../texts';

type Failure = TokenRequestError & { type: LoginType };
/**
 * Only the truthiness of the result counts, so a rule may return `limitRemaining` itself: '3'
 * applies, and a missing value leaves the failure to the next row.
 */
type Row = [applies: (failure: Failure) => unknown, key: MessageKey];

const is = (errorCode: Failure['errorCode'], type?: LoginType) => (failure: Failure) =>
  failure.errorCode === errorCode && (!type || failure.type === type);
/**
 * Used by three rows from narrow to wide. Without a `retryTimeLimit` the comparison is NaN > 60,
 * which is false, and the second row gets undefined, so the plain 'accountLocked' remains.
 */
const isLocked = is('wrongAccountExceed');

/** The message for a login that got no token: the first row that applies. */
const rows: Row[] = [
  [() => !navigator.onLine, 'networkDisconnected'],
  [is('abnormalNetworkOrServiceAccess'), 'abnormalNetworkOrServiceAccess'],
  [is('networkTimeout'), 'networkTimeout'],
  [is('parameterException'), 'loginParametersInvalid'],
  [failure => isLocked(failure) && Number(failure.retryTimeLimit) > 60, 'accountLockedMinutes'],
  [failure => isLocked(failure) && failure.retryTimeLimit, 'accountLockedSeconds'],
  [isLocked, 'accountLocked'],
  [is('loginPasswordExpired', 'password'), 'loginPasswordExpired'],
  [failure => is('wrongAccount', 'password')(failure) && failure.limitRemaining, 'wrongAccount'],
  [is('wrongAccount', 'password'), 'wrongAccountOrPassword'],
  [failure => is('wrongAccount', 'verifyCode')(failure) && failure.limitRemaining, 'wrongCodeChancesLeft'],
  [is('wrongAccount', 'verifyCode'), 'wrongCode'],
  [({ type }) => type === 'qrcode', 'qrCodeLoginFailed'],
  [is('loginFailed'), 'loginFailed'],
];

/** Whether the account or its password is wrong, and not the network or a server. */
export const isOwnFault = ({ errorCode }: TokenRequestError) =>
  errorCode === 'wrongAccount' || errorCode === 'wrongAccountExceed' || errorCode === 'loginPasswordExpired';

/** `otherwise` is said of a refusal that isn't in the table. */
export function tokenFailureText(
  text: TextLookup,
  failure: TokenRequestError,
  type: LoginType,
  otherwise: MessageKey = 'loginFailed',
) {
  // If no row applies, the empty array leaves `key` undefined and `otherwise` steps in, as for
  // 'loginPasswordExpired' with a 'verifyCode' login.
  const [, key = otherwise] = rows.find(([applies]) => applies({ ...failure, type })) ?? [];
  const seconds = Number(failure.retryTimeLimit);
  // The limit of 60 has to equal the one in the 'accountLockedMinutes' row, or number and unit
  // come apart: 61 gives 2 for minutes, 60 gives 60 for seconds.
  const time = seconds > 60 ? Math.ceil(seconds / 60) : seconds;
  return text(key, { time, limit: failure.limitRemaining } as object);
}

/**
 * PostgreSQL's words for having no free connection left.
 */
const busyServer =
  /remaining connection slots are reserved for non-replication superuser connections|too many clients already/;

/** The message for a request that has failed while the user was waiting. */
export function requestFailureKey(error: unknown): MessageKey {
  // The checks below go from the surest cause to the vaguest: the reason of an ended session comes
  // before anything read from the error's text. The search respects case, so 'Timeout' ends as
  // 'requestFailed'.
  const reason = error instanceof Error ? error.message : String(error);
  if (!navigator.onLine) return 'networkDisconnected';
  if (AuthorizationManager.end?.reason) return AuthorizationManager.end.reason;
  if (busyServer.test(reason)) return 'serviceBusy';
  if (reason.includes('Failed to fetch')) return 'abnormalNetworkOrServiceAccess';
  return reason.includes('timeout') ? 'networkTimeout' : 'requestFailed';
}

const deviceRefusals: Readonly<Record<number, MessageKey>> = {
  2: 'deviceDisabled',
  3: 'deviceInReview',
  4: 'deviceRejected',
  5: 'deviceBlacklisted',
};

export const deviceRefusalText = (text: TextLookup, state: number, enterprise = '') =>
  text(deviceRefusals[state] ?? 'deviceCheckFailed', { enterprise } as object);

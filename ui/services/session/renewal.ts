import { desktop } from '../../../desktop/page';
import { type OAuthToken, toToken } from '../../../shared/records';
import { storedText } from '../../texts';
import { ExceptionReporter } from '../exceptionReporter';
import { exchange, isRefusal, RequestError, refusalOf } from '../http/requests';
import { logger } from '../logger';
import { alerts } from '../notices';
import { clearAutoLoginInfo } from '../stores/autoLogin';
import { storedOwnText } from '../texts';
import { UsageStatistics } from '../usageStatistics';
import { setMyLocalTenantConfig } from './configs';
import { tenantPassport } from './endpoints';
import { getCurrentEnterprise, getToken, takeHeldToken } from './identity';
import { getCurrentTenantPassportBaseUrl } from './route';
import { endSession, onSessionChange, session, setSession } from './state';
import { isExpired } from './tokens';

/**
 * Has the passport renew a token; the new one is the session's, unless somebody has signed in or out meanwhile. The
 * back end stores it for the next start. Every renewal leaves a trace: without one nobody could tell why a session has
 * ended.
 */
async function requestRenewal(old: OAuthToken) {
  const address = `${getCurrentTenantPassportBaseUrl()}/oauth2.0/token`;
  const reply = await exchange(tenantPassport.renewal(old.access_token, old.refresh_token));
  const { status, answer, failure } = reply;
  logger.warn('token renewal:', address, status, failure ?? '');
  ExceptionReporter.sendException({
    errorUrl: failure ? `刷新tocken请求失败 ${address}` : `刷新tocken请求 ${address}`,
    errorInfo: { status, failure, res: refusalOf(reply) },
  });
  const token = toToken(answer, old);
  const isCurrent = session.token === old;
  if (token && isCurrent) setSession({ token });
  return { token, reply, isCurrent };
}

const NOTICE = 'token-renewal';
const FIRST_WAIT_MS = 5000;
const LONGEST_WAIT_MS = 60_000;
let waitMs = FIRST_WAIT_MS;
/** The next try, and the token that it is for. */
let planned: { token: OAuthToken; timer: ReturnType<typeof setTimeout> } | undefined;

const renewAgain = (token: OAuthToken) => void refresh(token.access_token);

function plan(token: OAuthToken, ms: number) {
  clearTimeout(planned?.timer);
  planned = { token, timer: setTimeout(renewAgain, ms, token) };
}

/** The passport has said neither yes nor no: the user is told, and it is asked again. */
function tryLater(token: OAuthToken) {
  const action = { text: storedText('retry') ?? '', run: () => renewAgain(token) };
  alerts.show({ id: NOTICE, kind: 'warning', text: storedOwnText('renewalLate'), action });
  plan(token, waitMs);
  waitMs = Math.min(waitMs * 2, LONGEST_WAIT_MS);
}

/** Also for whoever asks again by themselves, and says so. */
export function endTries() {
  clearTimeout(planned?.timer);
  planned = undefined;
  waitMs = FIRST_WAIT_MS;
  alerts.hide(NOTICE);
}
// The tries end with their token, however that was replaced or lost, and with the session.
onSessionChange(() => {
  if (planned && (session.token !== planned.token || session.end)) endTries();
});

/** A server that refuses new tokens too has them renewed more and more rarely, up to the longest wait. */
const SHORTEST_LIFE_MS = 10_000;
let lifeMs = SHORTEST_LIFE_MS;
let newest: OAuthToken | undefined;
/** When it came, by a clock that nobody sets. */
let newestAt = 0;
let useless: string | undefined;
/** A server has refused this token as soon as it was there. */
export const markUseless = (token: string) => void (useless = token);

async function renew(): Promise<{ status?: number }> {
  if (await takeHeldToken()) return { status: 200 }; // another window was first
  const old = session.token;
  if (!old?.refresh_token) return { status: -1 };
  const ageMs = old === newest && !isExpired() ? performance.now() - newestAt : Infinity;
  if (ageMs < lifeMs && !session.end) {
    plan(old, lifeMs - ageMs);
    return { status: -1 };
  }
  const wasUseless = planned?.token === old || old.access_token === useless;
  UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'refreshToken' });
  const enterprise = getCurrentEnterprise();
  const { token, reply, isCurrent } = await requestRenewal(old);
  if (!isCurrent) return { status: session.token ? 200 : -1 };
  if (token) {
    newest = token;
    newestAt = performance.now();
    lifeMs = wasUseless ? Math.min(lifeMs * 2, LONGEST_WAIT_MS) : SHORTEST_LIFE_MS;
    // During a sign-in there is no user yet whose enterprise could keep the address.
    if (reply.answer?.passport_url && session.profile)
      setMyLocalTenantConfig('passport20BaseUrl', reply.answer.passport_url, enterprise);
    desktop.tell('tokenRefreshed', token);
    return { status: 200 };
  }
  if (!isRefusal(reply)) {
    if (!session.end) tryLater(old);
    return { status: -1 };
  }
  clearAutoLoginInfo();
  endSession('loginInformationInvalid');
  setSession({ token: undefined });
  desktop.tell('refreshTokenFailed');
  UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'logoutForTokenFailed' });
  void UsageStatistics.sendLocalPv();
  return {};
}

let running: ReturnType<typeof renew> | undefined;

/**
 * Puts another token in the place of the one that a server has refused: status 200 once it is there. All who ask
 * meanwhile await the same renewal. Only the passport's own refusal ends the session. Once that has ended, a token is
 * only renewed to take leave with it.
 */
export async function refresh(refused = session.access_token, isGoodbye = false): Promise<{ status?: number }> {
  if (session.token && session.access_token !== refused) return { status: 200 };
  if (session.end && !isGoodbye) return { status: -1 };
  running ??= renew().finally(() => {
    running = undefined;
  });
  return running;
}

/** The token for somebody who can't renew one that was refused. */
export async function getValidToken() {
  if (isExpired()) await refresh();
  return getToken();
}

async function renewHeldToken() {
  logger.error('token expired refresh');
  const refused = (await desktop.call('oauth'))?.access_token;
  await getToken().catch(() => {}); // this page may have been loaded anew
  await refresh(refused);
}
desktop.on('tokenExpired', () => void renewHeldToken());

/** Renews the stored token of an automatic sign-in; nothing where the passport refuses. Fails where it can't be asked. */
export async function autoLoginRefreshToken() {
  if (!session.token) return undefined;
  const { token, reply } = await requestRenewal(session.token);
  if (!token && !isRefusal(reply)) throw new RequestError(reply);
  return token;
}

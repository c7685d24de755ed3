import { desktop } from '../../../desktop/page';
import type { OAuthToken } from '../../../shared/records';
import { storedText } from '../../texts';
import { eventBus } from '../eventBus';
import { ExceptionReporter } from '../exceptionReporter';
import { exchange, RequestError, type RestReply } from '../http/requests';
import { logger } from '../logger';
import { alerts } from '../notices';
import { clearAutoLoginInfo, getAutoLoginInfo, getAutoLoginState, saveAutoLoginInfo } from '../stores/autoLogin';
import { storedOwnText } from '../texts';
import { UsageStatistics } from '../usageStatistics';
import { setMyLocalTenantConfig } from './configs';
import { type TokenReply, tenantPassport } from './endpoints';
import { getToken, takeHeldToken } from './identity';
import { getCurrentTenantPassportBaseUrl } from './route';
import { session, setSession } from './state';
import { tokenOf } from './tokens';

/** Keeps the record that signs in at the next start up to date; without a profile the one in it stays. */
export function saveAgainAutoLoginInfo(token?: OAuthToken, profile = getAutoLoginInfo()?.profile) {
  if (token && profile && getAutoLoginState()) saveAutoLoginInfo({ authInfo: token, profile });
}

/**
 * Has the passport renew a token; the new one is the session's, unless somebody has signed in or out meanwhile. Every
 * renewal leaves a trace: without one nobody could tell why a session has ended.
 */
async function requestRenewal(old: OAuthToken) {
  const { profile } = session;
  const address = `${getCurrentTenantPassportBaseUrl()}/oauth2.0/token`;
  const reply = await exchange(tenantPassport.renewal(old.access_token, old.refresh_token));
  const { status, data, failure } = reply;
  logger.warn('token renewal:', address, status, failure ?? '');
  ExceptionReporter.sendException({
    errorUrl: failure ? `刷新tocken请求失败 ${address}` : `刷新tocken请求 ${address}`,
    errorInfo: { status, failure, res: data },
  });
  const token = tokenOf(reply);
  const isCurrent = session.token === old;
  if (token && isCurrent) setSession({ token });
  // The old one is used up, so that the next start can't do without the new one.
  if (isCurrent || getAutoLoginInfo()?.authInfo.refresh_token === old.refresh_token)
    saveAgainAutoLoginInfo(token, profile);
  return { token, reply, isCurrent };
}

/** The passport's own answer: a network's error page says nothing about the token. */
const isRefusal = ({ status, data }: RestReply<TokenReply>) => status === 400 && data !== undefined;

const NOTICE = 'token-renewal';
const FIRST_WAIT_MS = 5000;
const LONGEST_WAIT_MS = 60_000;
let waitMs = FIRST_WAIT_MS;
let nextTry: ReturnType<typeof setTimeout> | undefined;

/** The passport has said neither yes nor no: the user is told, and it is asked again. */
function tryLater(refused: string) {
  const run = () => void refresh(refused);
  const action = { text: storedText('retry') ?? '', run };
  alerts.show({ id: NOTICE, kind: 'warning', text: storedOwnText('renewalLate'), action });
  nextTry = setTimeout(run, waitMs);
  waitMs = Math.min(waitMs * 2, LONGEST_WAIT_MS);
}

function endTries() {
  alerts.hide(NOTICE);
  waitMs = FIRST_WAIT_MS;
}

/** A server that refuses new tokens too would have them renewed without a pause. */
const SHORTEST_LIFE_MS = 10_000;
let newest: OAuthToken | undefined;

async function renew(): Promise<{ status?: number }> {
  clearTimeout(nextTry);
  if (await takeHeldToken()) {
    endTries();
    return { status: 200 }; // another window was first
  }
  const old = session.token;
  if (!old?.refresh_token) return { status: -1 };
  const tooSoonMs = old === newest ? old.creationDate + SHORTEST_LIFE_MS - Date.now() : 0;
  if (tooSoonMs > 0) {
    nextTry = setTimeout(() => void refresh(old.access_token), tooSoonMs);
    return { status: -1 };
  }
  UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'refreshToken' });
  const { token, reply, isCurrent } = await requestRenewal(old);
  if (!isCurrent) return { status: session.token ? 200 : -1 };
  if (!token && !isRefusal(reply)) {
    tryLater(old.access_token);
    return { status: -1 };
  }
  endTries();
  if (token) {
    newest = token;
    // During a sign-in there is no user yet whose enterprise could keep the address.
    if (reply.data?.passport_url && session.profile)
      setMyLocalTenantConfig('passport20BaseUrl', reply.data.passport_url);
    desktop.tell('tokenRefreshed', token);
    return { status: 200 };
  }
  setSession({ isRefreshTokenFailed: true, token: undefined });
  clearAutoLoginInfo();
  desktop.tell('refreshTokenFailed');
  UsageStatistics.sendPv({ functionID: 'desktop', functionType: 'logoutForTokenFailed' });
  void UsageStatistics.sendLocalPv();
  eventBus.emit('forceSignOut', { message: 'loginInformationInvalid' });
  return {};
}

let running: ReturnType<typeof renew> | undefined;

/**
 * Puts another token in the place of the one that a server has refused: status 200 once it is there. All who ask
 * meanwhile await the same renewal. Only the passport's own refusal ends the session.
 */
export async function refresh(refused = session.access_token): Promise<{ status?: number }> {
  if (session.token && session.access_token !== refused) return { status: 200 };
  running ??= renew().finally(() => {
    running = undefined;
  });
  return running;
}

async function renewHeldToken() {
  logger.error('token expired refresh');
  const refused = (await desktop.call('oauth'))?.access_token;
  await getToken().catch(() => {}); // this page may have been loaded anew
  await refresh(refused);
}
desktop.on('token_expired', () => void renewHeldToken());

/** Renews the stored token of an automatic sign-in; nothing where the passport refuses. Fails where it can't be asked. */
export async function autoLoginRefreshToken() {
  if (!session.token) return undefined;
  const { token, reply } = await requestRenewal(session.token);
  if (!token && !isRefusal(reply)) throw new RequestError(reply);
  return token;
}

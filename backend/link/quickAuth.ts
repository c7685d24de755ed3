import { address, list, orNone, record, someWords } from '../../shared/records';
import { answerOf, requestHttp } from '../http';
import { log } from '../log';
import type { QuickAuthStatus, Session } from './partners';

const TIMEOUT_MS = 10_000;

const information = record({ quick_auth: orNone(list(someWords), []) });
const signedIn = record({ redirect_uri: address });

/** Asks the passport for the addresses at which hosted apps have their users signed in. */
export async function getQuickAuthFilter(passportUrl: string) {
  const reply = await requestHttp({ method: 'GET', url: `${passportUrl}/rest/api/v0/ext/info`, timeoutMs: TIMEOUT_MS });
  const told = answerOf(information, reply);
  const urls = told?.quick_auth.length ? told.quick_auth : [`${passportUrl}/oauth2.0/authorize`];
  const failure: QuickAuthStatus = reply.status === 404 ? 'notFound' : 'fail';
  return { quickAuthFilters: urls.map(url => `${url}?*`), quickAuthStatus: told ? 'success' : failure } as const;
}

/** The parameter as it is written in the address. Because it stays encoded, it can't add parameters of its own. */
const rawParameter = ({ search }: URL, name: string) => search.match(`[?&]${name}=([^&]*)`)?.[1];

/**
 * Answers a hosted app's request for sign-in on behalf of the signed-in user: the address that leads back to the app,
 * with a code. Undefined for sites that aren't the enterprise's, or when the passport gives no code; the user then sees
 * the passport's sign-in page.
 */
export async function findSignedInTarget(
  authorizeUrl: string,
  { token = '' }: Session,
  isOwnSite: (address: string) => Promise<boolean>,
): Promise<string | undefined> {
  const url = new URL(authorizeUrl);
  const client = rawParameter(url, 'client_id') ?? '';
  const app = url.searchParams.get('redirect_uri') ?? '';
  // Any page could open this address in an invisible frame, and would get the code.
  if (!(await isOwnSite(app))) return undefined;
  const target = encodeURIComponent(app);
  const reply = await requestHttp({
    method: 'GET',
    url: `${url.origin}/oauth2.0/quick_authz_code?response_type=code&client_id=${client}&redirect_uri=${target}`,
    headers: { Authorization: token },
    timeoutMs: TIMEOUT_MS,
  });
  const way = answerOf(signedIn, reply)?.redirect_uri;
  if (!way) log.warn(`appManager sso error ${reply.failure ?? reply.status}`);
  const state = rawParameter(url, 'state');
  return way && state ? `${way}&state=${state}` : way;
}

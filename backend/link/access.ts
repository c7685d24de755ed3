import { setTimeout as sleep } from 'node:timers/promises';
import { requestHttp } from '../http';
import type { Session } from './partners';

/** The session in whose name the user's servers are asked. */
export interface Access {
  session: Session;
  /** Resolves once the session has another token, or has lost it. */
  renewToken(): unknown;
}

/**
 * The headers that say whose request it is. The address of a recording may hold a signature, and storages refuse a
 * request with two.
 */
export const signatureFor = ({ token, currentEnterprise }: Session, url: string) => ({
  ...(token && !url.includes('response-content-type=audio') && { authorization: token }),
  'x-bexa-current-enterprise': String(currentEnterprise),
});

/** Whether an enterprise is the one that the user is in. */
export const isEntered =
  ({ session }: Access) =>
  (enterprise: string) =>
    enterprise === String(session.currentEnterprise);

const TOKEN_MS = 20_000;

/** Asks in the user's name; a refused token is renewed once, unless the user has gone to another enterprise. */
export async function askAsUser(
  { session, renewToken }: Access,
  method: 'GET' | 'POST' | 'PUT',
  url: string,
  json?: object,
  headers?: Record<string, string>,
) {
  const { token, currentEnterprise } = session;
  const ask = () =>
    requestHttp({
      method,
      url,
      headers: {
        'Content-Type': 'application/json',
        Authorization: session.token ?? '',
        'X-Bexa-Current-Enterprise': String(currentEnterprise),
        ...headers,
      },
      body: json && JSON.stringify(json),
      firstByteTimeoutMs: 15_000,
    });
  let reply = await ask();
  if (reply.status === 401) {
    // Where the tokens differ, it was renewed while the server was being asked.
    if (session.token === token) await Promise.race([renewToken(), sleep(TOKEN_MS, undefined, { ref: false })]);
    if (session.currentEnterprise === currentEnterprise) reply = await ask();
  }
  return reply;
}

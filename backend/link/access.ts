import { setTimeout as sleep } from 'node:timers/promises';
import { requestHttp } from '../http';
import type { Session } from './partners';

/** How the user's servers are asked. */
export interface Access {
  session: Session;
  /** Resolves once the session has another token, or has lost it. */
  renewToken(): unknown;
}

/** Says whose request it is. An address of a recording may carry a signature of its own, and takes no other. */
export const signatureFor = ({ token, currentEnterprise }: Session, url: string) => ({
  ...(token && !url.includes('response-content-type=audio') && { authorization: token }),
  'x-bexa-current-enterprise': String(currentEnterprise),
});

/** For what is about one enterprise: whether the user is in it. */
export const isEntered =
  ({ session }: Access) =>
  (enterprise: string) =>
    enterprise === String(session.currentEnterprise);

const TOKEN_MS = 20_000;

/** Asks in the user's name; a refused token is renewed once. */
export async function askAsUser(
  { session, renewToken }: Access,
  method: 'GET' | 'POST' | 'PUT',
  url: string,
  json?: object,
  headers?: Record<string, string>,
) {
  const ask = () =>
    requestHttp({
      method,
      url,
      headers: {
        'Content-Type': 'application/json',
        Authorization: session.token ?? '',
        'X-Bexa-Current-Enterprise': String(session.currentEnterprise),
        ...headers,
      },
      body: json && JSON.stringify(json),
      firstByteTimeoutMs: 15_000,
    });
  const { token } = session;
  let reply = await ask();
  if (reply.status === 401) {
    // Otherwise it was renewed while the server was asked.
    if (session.token === token) await Promise.race([renewToken(), sleep(TOKEN_MS, undefined, { ref: false })]);
    reply = await ask();
  }
  return reply;
}

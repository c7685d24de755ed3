import { request as httpRequest } from 'node:http';
import { request as httpsRequest } from 'node:https';
import type { HttpFailure, HttpReply, HttpRequest } from '../shared/records';

const FAILURES: Record<string, HttpFailure> = {
  ENOTFOUND: 'unknownHost',
  EAI_AGAIN: 'unknownHost',
  ECONNREFUSED: 'refused',
  ETIMEDOUT: 'timeout',
  ERR_INVALID_URL: 'badAddress',
  ERR_INVALID_PROTOCOL: 'badAddress',
};

/** Ends what no limit of its own ends: after a sleep, a connection may be dead without a word. */
const LONGEST_MS = 5 * 60_000;

/** Makes one request; `signal` ends it. It never throws: a reply that didn't come is told by its cause. */
export function requestHttp({
  method,
  url,
  headers,
  body,
  firstByteTimeoutMs,
  timeoutMs = LONGEST_MS,
  signal,
}: HttpRequest & { signal?: AbortSignal }) {
  return new Promise<HttpReply>(resolve => {
    const timers: NodeJS.Timeout[] = [];
    const end = (reply: HttpReply) => {
      for (const timer of timers) clearTimeout(timer);
      resolve(reply);
    };
    const fail = (error: NodeJS.ErrnoException) =>
      end({ status: 0, failure: FAILURES[error.code ?? ''] ?? 'interrupted', message: error.code ?? error.message });
    try {
      const request = (url.startsWith('https:') ? httpsRequest : httpRequest)(url, {
        method,
        signal,
        headers: { ...(body && { 'Content-Length': Buffer.byteLength(body) }), ...headers },
      });
      const giveUpAfter = (limitMs: number) => {
        const timer = setTimeout(() => {
          end({ status: 0, failure: 'timeout', message: `no answer within ${limitMs} ms` });
          request.destroy();
        }, limitMs);
        timers.push(timer);
        return timer;
      };
      const firstByte = firstByteTimeoutMs === undefined ? undefined : giveUpAfter(firstByteTimeoutMs);
      giveUpAfter(timeoutMs);
      request.on('error', fail);
      request.on('response', response => {
        clearTimeout(firstByte);
        const parts: Buffer[] = [];
        response.on('data', part => parts.push(part));
        response.on('error', fail);
        response.on('end', () =>
          end({
            status: response.statusCode ?? 0,
            headers: Object.fromEntries(Object.entries(response.headers).map(([name, value]) => [name, String(value)])),
            body: Buffer.concat(parts).toString(),
          }),
        );
      });
      request.end(body);
    } catch (error) {
      fail(error as NodeJS.ErrnoException);
    }
  });
}

const renewals = new Map<string, Promise<HttpReply>>();

/** A page's request; the renewal of a token that was renewed already is answered as it was then. */
export function requestForPage(request: HttpRequest) {
  const { renews } = request;
  if (renews === undefined) return requestHttp(request);
  const reply = renewals.get(renews) ?? requestHttp(request);
  renewals.set(renews, reply);
  void reply.then(({ status }) => status === 200 || renewals.delete(renews));
  return reply;
}

/** What a reply says in JSON; undefined when it says nothing that can be read so. */
export function readJson(reply: HttpReply) {
  try {
    return reply.failure ? undefined : JSON.parse(reply.body);
  } catch {
    return undefined;
  }
}

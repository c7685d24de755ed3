import { desktop } from '../../../desktop/page';
import type { Enterprise, HttpFailure, HttpRequest, Route } from '../../../shared/records';
import { storedLocale } from '../../texts';
import { whileHere } from '../here';
import { logger } from '../logger';
import { getBindedUrl, getCurrentEnterprise, getToken } from '../session/identity';
import { getRoute } from '../session/route';
import { session } from '../session/state';

/** Where a request goes: servers of the route, and those that every deployment has once. */
const baseOf = {
  passport: () => getBindedUrl(),
  tenantPassport: () => getRoute().passport.base_url,
  binding: () => desktop.facts.settings.bindingUrl,
  statistics: () => desktop.facts.settings.statisticsUrl,
  feedback: () => desktop.facts.settings.feedbackUrl,
};
export type Server = keyof typeof baseOf | Exclude<keyof Route, 'passport'>;

/** In whose name a request is made: this program's, the signed-in user's, or the user's in an enterprise. */
type Caller = 'anybody' | 'client' | 'user' | 'member';

export interface Rules {
  /** "member" unless said otherwise: the signed-in user, in the current enterprise. */
  as?: Caller;
  /** Another enterprise of the user, and its server, in place of the current one. */
  enterprise?: Enterprise['id'];
  headers?: Record<string, string>;
  json?: unknown;
  form?: Record<string, string | number>;
  /** Any other body; its type stands in the headers. */
  body?: string;
  /** A refused token is reported as it is: neither renewed nor is the request repeated. */
  on401?: 'report';
  /** The access token that this request renews. */
  renews?: string;
  /** The answer is no JSON but this very text. */
  isText?: boolean;
  /** Makes the answer such that screens can rely on it. */
  read?(answer: never): unknown;
  /** The `result` without which the server has not agreed, whatever its status says. */
  consent?: string;
  firstByteTimeoutMs?: number;
  /** null: as long as it takes. */
  timeoutMs?: number | null;
}

/** One call of a server. `Answer` is what its JSON says, the fields of a refusal included. */
export interface RestRequest<Answer> extends Rules {
  method: HttpRequest['method'];
  /** Null where `path` is a whole address. */
  server: Server | null;
  path: string;
  readonly answer?: Answer;
}

/** What a request does unless its own line says otherwise. */
const asUsual = {
  GET: { timeoutMs: 15_000 },
  POST: { timeoutMs: 20_000 },
  PUT: { timeoutMs: 20_000 },
  DELETE: { timeoutMs: 20_000 },
} as const satisfies Record<string, Rules>;

const request =
  (method: HttpRequest['method']) =>
  <Answer = unknown>(server: Server | null, path: string, rules?: Rules): RestRequest<Answer> => ({
    method,
    server,
    path,
    ...asUsual[method],
    ...rules,
  });
export const get = request('GET');
export const post = request('POST');
export const put = request('PUT');
export const del = request('DELETE');

/** Writes a path; what is put into it stays inside its own part. */
export const path = (texts: TemplateStringsArray, ...values: (string | number)[]) =>
  String.raw({ raw: texts }, ...values.map(encodeURIComponent));

const encodeForm = (form: Record<string, string | number>) =>
  Object.entries(form)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');

export interface RestReply<Answer> {
  /** -1: no reply came. */
  status: number;
  /** By their lower-case names. */
  headers: Record<string, string>;
  /** Absent where the reply is no JSON. */
  data?: Answer;
  failure?: HttpFailure;
  /** The token that the server has refused. */
  refusedToken?: string;
}

/**
 * A refusal, or that no reply came; the message is what the server says of it where it says anything. The reply itself
 * stays out of it: errors are written to logs and reports, and replies carry tokens.
 */
export class RequestError extends Error {
  /** -1: no reply came. */
  readonly status: number;
  /** What the server calls its refusal. */
  readonly code?: unknown;
  constructor(reply: RestReply<unknown>) {
    super(reasonOf(reply));
    this.status = reply.status;
    this.code = (reply.data as { code?: unknown } | undefined)?.code;
  }
}

function reasonOf({ status, failure, data }: RestReply<unknown>) {
  if (failure) return failure === 'timeout' ? 'timeout' : 'Failed to fetch';
  if (status === 401) return 'request expired';
  const { message, error } = (data ?? {}) as { message?: unknown; error?: unknown };
  return ([message, error].find(text => typeof text === 'string' && text) as string) ?? `status ${status}`;
}

const noReply = (failure: HttpFailure = 'interrupted') => ({ status: -1, headers: {}, failure });

function addressOf({ server, path, enterprise }: RestRequest<unknown>) {
  if (server === null) return path;
  const base =
    server in baseOf ? baseOf[server as keyof typeof baseOf]() : getRoute(enterprise)[server as keyof Route]?.base_url;
  return base && base + path;
}

/** Nothing where it is no JSON. */
export function parse(text: string) {
  try {
    return JSON.parse(text) ?? undefined;
  } catch {
    return undefined;
  }
}

async function headersFor({
  as = 'member',
  enterprise = getCurrentEnterprise(),
}: Rules): Promise<Record<string, string>> {
  if (as === 'anybody') return {};
  if (as === 'client') return { authorization: `Basic ${desktop.facts.settings.passportCredential}` };
  // The profile is asked for with a token of which the back end knows nothing yet.
  if (as === 'user') return { authorization: session.access_token };
  const token = await getToken();
  return {
    ...(token && { authorization: token }),
    'x-bexa-current-enterprise': String(enterprise),
    'accept-language': storedLocale() === 'en-US' ? 'en' : 'zh-Hans',
  };
}

/** Waits for what a request brings: as long as the user stays, where it is about the enterprise that they are in. */
export const within = <Result>({ server, enterprise }: RestRequest<unknown>, result: Promise<Result>) =>
  server === null || server in baseOf || enterprise !== undefined ? result : whileHere(result);

/** Makes a request once. It never fails: that no reply came is told by the cause. */
export const exchange = <Answer>(request: RestRequest<Answer>) => within(request, attempt(request));

async function attempt<Answer>(request: RestRequest<Answer>): Promise<RestReply<Answer>> {
  const { method, json, form, body, firstByteTimeoutMs, timeoutMs, renews } = request;
  const url = addressOf(request);
  if (!url) return noReply('badAddress');
  const type = form ? 'application/x-www-form-urlencoded' : body === undefined ? 'application/json' : undefined;
  try {
    const identity = await headersFor(request);
    const reply = await desktop.call('http-request', {
      method,
      url,
      headers: {
        accept: 'application/json',
        ...(type && method !== 'GET' && { 'content-type': type }),
        ...identity,
        ...request.headers,
      },
      body: form ? encodeForm(form) : json === undefined ? body : JSON.stringify(json),
      firstByteTimeoutMs,
      timeoutMs: timeoutMs ?? undefined,
      renews,
    });
    if (!reply || reply.failure) return noReply(reply?.failure);
    const refusedToken = reply.status === 401 ? identity.authorization : undefined;
    return {
      status: reply.status,
      headers: reply.headers,
      data: request.isText ? (reply.body as Answer) : parse(reply.body),
      refusedToken,
    };
  } catch (error) {
    logger.error(`${method} ${request.server}: no request went out`, error);
    return noReply();
  }
}

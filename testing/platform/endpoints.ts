import type { Caller, Callers } from './callers';
import { type Kind, type Sent, type Shape, shapeError } from './shapes';

/** An answer other than JSON with status 200. Status 0 breaks the connection. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body?: unknown,
    readonly headers: Record<string, string> = {},
  ) {}
}

export const page = (title: string, text: string) =>
  new Reply(200, `<!doctype html><meta charset="utf-8"><title>${title}</title><h1>${title}</h1><p>${text}</p>`, {
    'Content-Type': 'text/html; charset=utf-8',
  });

/** Refuses a call. `reason` is for the log and, with `body`, for the caller. */
export class Refusal extends Error {
  readonly body: object | string;
  constructor(
    readonly status: number,
    reason: string,
    body: object | string = {},
    readonly headers: Record<string, string> = {},
  ) {
    super(reason);
    this.body = typeof body === 'string' || Array.isArray(body) ? body : { message: reason, ...body };
  }
}

export interface Rules<Who extends Caller, Query extends Shape, Body extends Kind | Shape> {
  /** Who may call; checked first. */
  who: Who;
  query?: Query;
  json?: Body;
  form?: Body;
  /** A form as browsers send it when it may contain files. */
  multipart?: Body;
  /** The call has to say in which language it wants the answer. */
  hasLanguage?: boolean;
  /** Query and body aren't recorded. */
  isSecret?: boolean;
}

export interface Call<Query = unknown, Body = unknown> {
  /** The server's own base address. */
  base: string;
  headers: Record<string, string | undefined>;
  /** The named parts of the path. */
  path: Record<string, string>;
  query: Query;
  body: Body;
}

export interface Endpoint {
  method: string;
  route: string;
  pattern: RegExp;
  rules: Rules<Caller, Shape, Kind | Shape>;
  answer(call: Call & Callers[Caller]): unknown;
}

/**
 * Declares one call of a server: for example "GET /channel/{id}", what it requires, and its answer. Upper-case methods
 * are for HTTP, lower-case ones for the chat link.
 */
export function on<
  Who extends Caller,
  const Query extends Shape = Record<never, never>,
  const Body extends Kind | Shape = Record<never, never>,
>(
  name: string,
  rules: Rules<Who, Query, Body>,
  answer: (call: Call<Sent<Query>, Sent<Body>> & Callers[Who]) => unknown,
): Endpoint {
  const [method, route] = name.split(' ');
  const pattern = new RegExp(`^${route.replaceAll('.', '\\.').replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`);
  return { method, route, pattern, rules, answer: answer as unknown as Endpoint['answer'] };
}

/** Finds the endpoint for a call. Refuses if the path is known but the method isn't. */
export function find(endpoints: Endpoint[], method: string, path: string) {
  const matching = endpoints.filter(({ pattern }) => pattern.test(path));
  const endpoint = matching.find(one => one.method === method);
  if (endpoint) return endpoint;
  if (!matching.length) throw new Refusal(404, `nothing at ${path}`);
  const allowed = matching.map(one => one.method).join(', ');
  throw new Refusal(405, `${method} isn't answered here, only ${allowed}`, {}, { Allow: allowed });
}

export type BodyKind = 'json' | 'form' | 'multipart';
/** The form of body that an endpoint wants, if any. */
export const bodyKindOf = ({ rules }: Endpoint) => (['json', 'form', 'multipart'] as const).find(kind => rules[kind]);

export interface Incoming {
  base: string;
  path: string;
  query: Record<string, unknown>;
  headers: Record<string, string | undefined>;
  /** Reads the body in the form that the endpoint wants. */
  read(kind: BodyKind): unknown;
  /** Identifies the caller. */
  identify<Who extends Caller>(who: Who): Callers[Who];
  /** Calls `run` when the whole answer was sent. */
  onSent?(run: () => void): void;
}

const LANGUAGES = ['en', 'en-US', 'zh-Hans', 'zh-hans', 'zh-CN'];

function partsOf(path: string, pattern: RegExp) {
  const parts = Object.entries(path.match(pattern)?.groups ?? {});
  try {
    return Object.fromEntries(parts.map(([name, value]) => [name, decodeURIComponent(value)]));
  } catch {
    throw new Refusal(400, `${path} is badly encoded`);
  }
}

/** Checks a call by the endpoint's rules and answers it. */
export async function run(endpoint: Endpoint, incoming: Incoming): Promise<Reply> {
  const { base, headers, query, path } = incoming;
  const { who, hasLanguage, query: queryShape = {} } = endpoint.rules;
  const caller = incoming.identify(who);
  if (hasLanguage && !LANGUAGES.includes(headers['accept-language'] ?? ''))
    throw new Refusal(400, `accept-language is ${headers['accept-language'] ?? 'missing'}`);
  const kind = bodyKindOf(endpoint);
  const body = kind && incoming.read(kind);
  const wrong =
    shapeError('query', queryShape, query) ?? (kind && shapeError('body', endpoint.rules[kind] ?? {}, body ?? {}));
  if (wrong) throw new Refusal(400, wrong);
  const answer = await endpoint.answer({
    ...caller,
    base,
    headers,
    query,
    body,
    path: partsOf(path, endpoint.pattern),
  });
  return answer instanceof Reply ? answer : new Reply(answer === undefined ? 204 : 200, answer);
}

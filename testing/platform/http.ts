/*
 * Turns HTTP requests into calls for the dispatcher and writes its replies back. A request is read
 * completely before the dispatcher sees it, but its body is parsed and its caller identified only
 * when the dispatcher or an endpoint asks for it. Servers with a handler of their own skip all
 * this and get the raw request.
 */
import { createServer, type IncomingMessage, type RequestListener, type ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { Accounts } from './accounts';
import { identify } from './callers';
import type { Dispatcher } from './dispatcher';
import { type BodyKind, type Endpoint, Refusal, type Reply } from './endpoints';
import { type Line, listenOn } from './line';
import type { Enterprise } from './world';

export interface HttpServer {
  name: string;
  enterprise?: Enterprise;
  endpoints: Endpoint[];
  /** Answers all requests instead of the endpoints. */
  handle?: RequestListener;
}

async function readAll(request: IncomingMessage) {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part);
  return Buffer.concat(parts);
}

/** A parameter that comes once is a text, one that comes several times is a list. */
function namedValues(values: URLSearchParams) {
  const named: Record<string, unknown> = {};
  for (const name of new Set(values.keys())) {
    // "a=1&b=2&a=3" gives a list of "1" and "3" for a, and the text "2" for b.
    const all = values.getAll(name);
    named[name] = all.length > 1 ? all : all[0];
  }
  return named;
}

function readMultipart(body: string, contentType: string) {
  const boundary = /boundary="?([^";]+)/.exec(contentType)?.[1];
  // The first piece is what precedes the first boundary, the last one the closing dashes.
  const parts = body.split(`--${boundary}`).slice(1, -1);
  return Object.fromEntries(
    parts.map(part => {
      const [head, ...rest] = part.split('\r\n\r\n');
      // The first blank line ends the part's headers; later ones belong to the value and are put
      // back. The last two characters are the line break before the next boundary.
      return [/name="([^"]*)"/.exec(head)?.[1], rest.join('\r\n\r\n').slice(0, -2)];
    }),
  );
}

/**
 * The JSON pattern also accepts an empty type.
 */
const CONTENT_TYPES = {
  json: /^(application\/json\b|$)/i,
  form: /^application\/x-www-form-urlencoded\b/i,
  multipart: /^multipart\/form-data; *boundary=/i,
};

function readBody(body: Buffer, contentType: string, kind: BodyKind) {
  if (!CONTENT_TYPES[kind].test(contentType)) throw new Refusal(415, `the body is of the type "${contentType}"`);
  if (kind === 'form') return namedValues(new URLSearchParams(body.toString()));
  if (kind === 'multipart') return readMultipart(body.toString(), contentType);
  try {
    return JSON.parse(body.toString());
  } catch {
    throw new Refusal(400, 'the body is no JSON');
  }
}

function send(response: ServerResponse, { status, body, headers }: Reply) {
  // A reply with status 0 cuts the connection without an answer.
  if (!status) return void response.destroy();
  if (body instanceof Readable) {
    response.writeHead(status, headers);
    // The status has been sent by now, so a failure can only be shown by breaking off.
    return void pipeline(body, response).catch(() => response.destroy());
  }
  const isRaw = typeof body === 'string' || Buffer.isBuffer(body);
  // The reply's own headers come last and can replace the JSON type.
  response.writeHead(status, {
    ...(body !== undefined && !isRaw && { 'Content-Type': 'application/json' }),
    ...headers,
  });
  response.end(isRaw ? body : body === undefined ? undefined : JSON.stringify(body));
}

/** Opens a server that only this machine can reach. If the wanted port is in use, it takes a free one. */
export async function listen(
  server: HttpServer,
  wanted: number,
  { line, accounts, dispatcher }: { line: Line; accounts: Accounts; dispatcher: Dispatcher },
) {
  // Known only once the server listens, as the port may differ from the wanted one. Requests read
  // it when they arrive.
  let base = '';
  const http = createServer(async (request, response) => {
    if (server.handle) return server.handle(request, response);
    const [path, search] = (request.url ?? '/').split('?');
    const headers = request.headers as Record<string, string | undefined>;
    const sent = await readAll(request).catch(() => undefined);
    if (!sent) return; // the caller gave up
    const reply = await dispatcher.answer(server, request.method ?? 'GET', {
      base,
      path,
      query: namedValues(new URLSearchParams(search)),
      headers,
      // A wrong type or a broken body is refused here, inside the endpoint's call.
      read: kind => readBody(sent, headers['content-type'] ?? '', kind),
      identify: who => identify(accounts, headers, who, server.enterprise?.id),
      onSent: run => void response.on('finish', run),
    });
    // Without a reply the response is left open.
    if (reply) send(response, reply);
  });
  const connections = new Set<Socket>();
  http.on('connection', connection => {
    connections.add(connection);
    connection.on('close', () => connections.delete(connection));
  });
  const listener = await listenOn(http, wanted, line);
  base = `http://127.0.0.1:${listener.port}`;
  return {
    base,
    http,
    close: () =>
      new Promise<void>(resolve => {
        listener.close();
        // Stops new connections, but calls back only when the open ones have ended, so the loop
        // below is what lets the promise resolve.
        http.close(() => resolve());
        // Also the connections of chat links, which stay open otherwise.
        for (const connection of connections) connection.destroy();
      }),
  };
}

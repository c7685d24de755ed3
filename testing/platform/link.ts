/*
 * Serves the chat connections of one enterprise over Socket.IO. A connection first passes the
 * handshake check on its token, then `admit`, which compares the query with the enterprise and the
 * registered client, and then a check for a refusal with a text. After that its socket is stored
 * in the client, and `receive` sorts incoming envelopes: those with a path go to the dispatcher
 * and are answered under the same tracer, while those without one clear entries of the client's
 * `unacknowledged`. `freeze` acts on an open socket to imitate a client that has gone silent.
 */
import type { IncomingMessage, Server } from 'node:http';
import type { Socket as NetSocket } from 'node:net';
import connect, { type ServerOptions, type Socket } from 'socket.io';
import type { ChatEnvelope } from '../../shared/records';
import type { Accounts } from './accounts';
import { type Callers, identify } from './callers';
import { CHAT_EVENT, type Client, type Clients } from './clients';
import type { Dispatcher } from './dispatcher';
import { type Endpoint, Refusal } from './endpoints';
import type { Enterprise } from './world';

/** The chat link of an enterprise: decides who may connect, and answers requests. */
export function openLink(
  http: Server,
  enterprise: Enterprise,
  endpoints: Endpoint[],
  { accounts, clients, dispatcher }: { accounts: Accounts; clients: Clients; dispatcher: Dispatcher },
) {
  const server = { name: 'link', enterprise, endpoints };
  const io = connect(http, {
    path: '/chat/socket/handshake',
    transports: ['websocket'],
    serveClient: false,
    perMessageDeflate: false,
    pingInterval: 20_000,
    // If a refusal has no text, the connection fails as if the server were down, and clients try again by themselves.
    allowRequest: ({ headers }: IncomingMessage, decide: (code: number | null, isAllowed: boolean) => void) => {
      const token = accounts.tokenOf(headers.authorization?.replace('Bearer ', '') ?? '');
      // An unknown token and a refusal with a text both pass here, because the middleware below
      // can report them by a message.
      decide(3, !token || clients.refusalOf(token.person) !== '');
    },
  } as ServerOptions);

  function admit(socket: Socket): Callers['member'] & { client: Client } {
    const { headers, query } = socket.handshake;
    const caller = identify(accounts, headers, 'member', enterprise.id);
    const client = clients.get(query.client);
    if (query.enterprise !== enterprise.id || query.channelVer !== '1' || query.messageVer !== '1')
      throw new Refusal(400, 'enterprise, channelVer or messageVer is missing or wrong');
    // An unknown client makes the left side undefined and so ends in the same 403 as somebody
    // else's, before `client.enterprise` is read.
    if (client?.person !== caller.person || client.enterprise !== enterprise)
      throw new Refusal(403, 'the client is not registered');
    return { ...caller, client };
  }

  function receive(socket: Socket, caller: ReturnType<typeof admit>) {
    const { client } = caller;
    return async (envelope: ChatEnvelope) => {
      // An envelope of null becomes an empty object here, so it is logged below instead of
      // throwing.
      const { action, headers, body } = envelope ?? {};
      const { tracer } = headers ?? {};
      if (!tracer || headers?.enterprise !== enterprise.id)
        return dispatcher.log(`link: an envelope without tracer or enterprise: ${JSON.stringify(envelope)}`);
      if (!action?.path) return void acknowledge(client, tracer, (body ?? {}) as Acknowledgement);
      const reply = await dispatcher.answer(server, action.method ?? '', {
        base: '',
        path: action.path,
        query: action.query ?? {},
        headers: socket.handshake.headers,
        read: () => body,
        // The caller was settled by `admit` when the connection opened, so single requests aren't
        // identified again.
        identify: () => caller as never,
      });
      if (reply?.status)
        socket.emit(CHAT_EVENT, {
          action: { status: reply.status },
          headers: { enterprise: enterprise.id, tracer },
          body: reply.body,
        });
    };
  }

  io.of('/api/v1')
    .use((socket, next) => {
      try {
        const caller = admit(socket);
        const refusal = clients.refusalOf(caller.person);
        if (refusal) return next(new Error(refusal));
        Object.assign(socket, { caller });
        next();
      } catch (error) {
        const { status, message } = error as Refusal;
        dispatcher.log(`link: ${status}, ${message}`);
        // Clients receive the message of this error as the reason why the connection failed.
        next(new Error(status === 401 ? '401 - Invalid identity credential' : `${status} - ${message}`));
      }
    })
    .on('connection', (socket: Socket & { caller: ReturnType<typeof admit> }) => {
      const { client } = socket.caller;
      client.socket?.disconnect(true);
      client.socket = socket;
      // The older socket may report its end after a newer one has taken its place. The comparison
      // keeps it from clearing the newer one.
      socket.on('disconnect', () => client.socket === socket && (client.socket = undefined));
      socket.on(CHAT_EVENT, receive(socket, socket.caller));
      socket.emit('status', { code: 100 });
      socket.emit('open');
    });

  return { close: () => new Promise<void>(resolve => io.close(resolve)) };
}

/** Leaves a client with an open connection that the server neither reads nor writes, as after sleep. */
export function freeze({ conn }: Socket) {
  const { pingTimeoutTimer, transport } = conn as unknown as {
    pingTimeoutTimer: NodeJS.Timeout;
    transport: { writable: boolean; socket: { _socket: NetSocket } };
  };
  // A wait for a pong that is already running would otherwise end with the server closing the
  // connection.
  clearTimeout(pingTimeoutTimer);
  transport.writable = false;
  transport.socket._socket.pause();
}

interface Acknowledgement {
  result?: string;
  finished?: string[];
}

function acknowledge({ unacknowledged }: Client, tracer: string, { result, finished }: Acknowledgement) {
  // A list in `finished` takes precedence, even an empty one, which removes nothing. Without a
  // list, `ok` removes the envelope's own tracer, and another result removes nothing.
  for (const done of finished ?? (result === 'ok' ? [tracer] : [])) unacknowledged.delete(done);
}

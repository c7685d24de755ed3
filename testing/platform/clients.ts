import { randomUUID } from 'node:crypto';
import type { Socket } from 'socket.io';
import type { ChatEnvelope } from '../../shared/records';
import type { Enterprise, Person } from './world';

export const CHAT_EVENT = 'com.norvale.ravo.chat';

/** One installation of the client program, as one person in one enterprise. */
export interface Client {
  id: string;
  person: Person;
  enterprise: Enterprise;
  deviceId: string;
  socket?: Socket;
  /** Commands that the client hasn't acknowledged, by tracer: it gets them again when it comes back. */
  unacknowledged: Map<string, ChatEnvelope>;
}

/** Everybody's clients, connected or away. */
export function makeClients() {
  const clients = new Map<string, Client>();
  let tracers = 0;

  const of = (person: Person, enterprise: Enterprise) =>
    [...clients.values()].filter(client => client.person === person && client.enterprise === enterprise);

  function emit(client: Client, envelope: ChatEnvelope) {
    client.socket?.emit(CHAT_EVENT, envelope);
  }

  return {
    /** The same device gets the same client again. */
    register(person: Person, enterprise: Enterprise, deviceId: string) {
      const known = of(person, enterprise).find(client => client.deviceId === deviceId);
      if (known) return known;
      const client: Client = { id: randomUUID(), person, enterprise, deviceId, unacknowledged: new Map() };
      clients.set(client.id, client);
      return client;
    },
    get: (id: string) => clients.get(id),
    all: () => [...clients.values()],
    of,
    isOnline: (person: Person, enterprise: Enterprise) => of(person, enterprise).some(({ socket }) => socket),

    /** Sends to every connected client of a person. */
    push(person: Person, enterprise: Enterprise, method: 'post' | 'put', path: string, body: unknown) {
      const headers = { enterprise: enterprise.id, tracer: `push_${++tracers}` };
      for (const client of of(person, enterprise)) emit(client, { action: { method, path }, headers, body });
    },

    /** A command reaches clients that are away as soon as they are back. */
    command(person: Person, enterprise: Enterprise, body: unknown, isAcknowledged: boolean) {
      const envelope: ChatEnvelope = {
        action: { method: 'post', path: '/command/client' },
        headers: { enterprise: enterprise.id, tracer: `command_${++tracers}` },
        body,
      };
      for (const client of of(person, enterprise)) {
        if (isAcknowledged || !client.socket) client.unacknowledged.set(envelope.headers?.tracer ?? '', envelope);
        emit(client, envelope);
      }
    },

    sendBacklog(client: Client) {
      if (!client.unacknowledged.size) return;
      emit(client, {
        action: { method: 'post', path: '/command/client/backlog' },
        headers: { enterprise: client.enterprise.id, tracer: `backlog_${++tracers}` },
        body: [...client.unacknowledged.values()],
      });
    },
  };
}
export type Clients = ReturnType<typeof makeClients>;

import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import type { Socket } from 'socket.io';
import type { ChatEnvelope } from '../../shared/records';
import type { Enterprise, Person } from './world';

export const CHAT_EVENT = 'com.norvale.ravo.chat';

/** One installation of the client, with one person in one enterprise. */
export interface Client {
  id: string;
  person: Person;
  enterprise: Enterprise;
  deviceId: string;
  socket?: Socket;
  /** Pushes that are held back to be sent late; undefined while none are. */
  held?: ChatEnvelope[];
  /** Commands that the client hasn't acknowledged, by tracer. They are sent again when it reconnects. */
  unacknowledged: Map<string, ChatEnvelope>;
}

type Ids = Pick<ReadonlySet<string>, 'has'>;

/** All clients, connected or not. */
export function makeClients(manner = (body: unknown) => body) {
  const clients = new Map<string, Client>();
  /** People whose links are refused, until when and with which text. The entry for undefined applies to everybody. */
  const refusals = new Map<Person | undefined, { until: number; text: string }>();
  let tracers = 0;

  const of = (person: Person, enterprise: Enterprise) =>
    [...clients.values()].filter(client => client.person === person && client.enterprise === enterprise);

  function emit(client: Client, { body, ...facts }: ChatEnvelope) {
    const envelope = { ...facts, body: manner(body) };
    if (client.held) client.held.push(envelope);
    else client.socket?.emit(CHAT_EVENT, envelope);
  }

  return {
    /** A device that registers again gets the same client. */
    register(person: Person, enterprise: Enterprise, deviceId: string) {
      const known = of(person, enterprise).find(client => client.deviceId === deviceId);
      if (known) return known;
      const client: Client = { id: randomUUID(), person, enterprise, deviceId, unacknowledged: new Map() };
      clients.set(client.id, client);
      return client;
    },
    get: (id: string) => clients.get(id),
    all: () => [...clients.values()],
    refuse: (person: Person | undefined, ms: number, text = '') =>
      void refusals.set(person, { until: Date.now() + ms, text }),
    admitAll: () => refusals.clear(),
    refusalOf: (person: Person) =>
      [refusals.get(person), refusals.get(undefined)].find(refusal => refusal && refusal.until > Date.now())?.text,
    isOnline: (person: Person, enterprise: Enterprise) => of(person, enterprise).some(({ socket }) => socket),

    /** Sends to every connected client of some people. */
    push(enterprise: Enterprise, people: Ids, method: 'post' | 'put', path: string, body: unknown) {
      const headers = { enterprise: enterprise.id, tracer: `push_${++tracers}` };
      for (const client of clients.values())
        if (client.enterprise === enterprise && people.has(client.person.id))
          emit(client, { action: { method, path }, headers, body });
    },

    /** Sends another event to these people's connected clients. */
    tell(enterprise: Enterprise, people: Ids, event: string, ...data: unknown[]) {
      for (const client of clients.values())
        if (client.enterprise === enterprise && people.has(client.person.id)) client.socket?.emit(event, ...data);
    },

    /**
     * Sends a command. Clients that aren't connected get it when they are back. `acknowledges` says whose clients
     * confirm a command; until they do, they get it again.
     */
    command(enterprise: Enterprise, people: Ids, body: unknown, acknowledges: (id: string) => boolean) {
      const envelope: ChatEnvelope = {
        action: { method: 'post', path: '/command/client' },
        headers: { enterprise: enterprise.id, tracer: `command_${++tracers}` },
        body,
      };
      for (const client of clients.values()) {
        if (client.enterprise !== enterprise || !people.has(client.person.id)) continue;
        if (acknowledges(client.person.id) || !client.socket)
          client.unacknowledged.set(envelope.headers?.tracer ?? '', envelope);
        emit(client, envelope);
      }
    },

    hold(person: Person) {
      for (const client of clients.values()) if (client.person === person) client.held ??= [];
    },
    release(person: Person) {
      for (const client of clients.values()) {
        if (client.person !== person) continue;
        const late = client.held ?? [];
        client.held = undefined;
        for (const envelope of late) emit(client, envelope);
      }
    },

    /** Waits until everything that was sent to these people has left for their clients. */
    async drain(enterprise: Enterprise, people: Ids) {
      for (const client of clients.values()) {
        if (client.enterprise !== enterprise || !people.has(client.person.id)) continue;
        const connection = client.socket?.conn as unknown as { writeBuffer: unknown[]; readyState: string };
        while (connection?.writeBuffer.length && connection.readyState === 'open') await wait(1);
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

/*
 * Disturbs the live connections between clients and the house: cutting, refusing, slowing,
 * freezing and holding back pushes. Most of it works on the sockets open at the moment of the
 * call.
 */
import type { LinkControl } from '../control';
import type { House } from '../house';
import { freeze } from '../link';
import type { Names } from './names';

export function linkControl({ clients, conversations, line }: House, { person }: Names): LinkControl {
  // Null stands for everybody: `owner` is then undefined and each client's person is compared with
  // itself. Clients without a socket add nothing.
  const socketsOf = (who: string | null) => {
    const owner = who === null ? undefined : person(who);
    return clients
      .all()
      .flatMap(client => (client.socket && (owner ?? client.person) === client.person ? client.socket : []));
  };
  const cut = (who: string | null) => {
    // Closes the Engine.IO connection below the socket and discards what is still buffered, so the
    // client sees a lost transport instead of an orderly goodbye.
    for (const socket of socketsOf(who)) (socket.conn as unknown as { close(discard: boolean): void }).close(true);
  };
  return {
    cutLink: async who => cut(who),
    // The refusal is in place before the cut, so a client that reconnects at once already meets
    // it. With 0 ms no link is cut.
    refuseLink: async (who, ms, text) => {
      clients.refuse(who === null ? undefined : person(who), ms, text);
      if (ms) cut(who);
    },
    // Both values are overwritten each time, so one left out of `wanted` becomes undefined.
    setLine: async wanted => {
      for (const name of ['delayMs', 'bytesPerSecond'] as const) line[name] = wanted[name];
    },
    freezeLink: async who => socketsOf(who).forEach(freeze),
    tellLink: async (who, event, ...data) => {
      for (const socket of socketsOf(who)) socket.emit(event, ...data);
    },
    holdPushes: async who => clients.hold(person(who)),
    releasePushes: async who => clients.release(person(who)),
    setEcho: async echo => void (conversations.settings.echo = echo),
  };
}

import type { Server } from 'node:http';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** What lies between the platform and its clients. A connection keeps what there was when it was opened. */
export interface Line {
  /** So long bytes take each way. */
  delayMs?: number;
  /** So many come to a client, each connection for itself. */
  bytesPerSecond?: number;
}

function carry(from: Socket, to: Socket, { delayMs = 0, bytesPerSecond = Infinity }: Line) {
  const later = (run: () => void) => void (delayMs ? setTimeout(run, delayMs) : run());
  from.on('data', data => {
    later(() => to.writable && to.write(data));
    if (bytesPerSecond === Infinity) return;
    from.pause();
    setTimeout(() => from.resume(), (data.length / bytesPerSecond) * 1000);
  });
  from.on('end', () => later(() => to.end()));
  from.on('error', () => {}).on('close', () => later(() => to.destroy()));
}

const listen = (server: Server | ReturnType<typeof createServer>, port: number) =>
  new Promise<number>((resolve, reject) => {
    const take = () => resolve((server.address() as AddressInfo).port);
    server.once('error', reject).listen(port, '127.0.0.1', take);
  });

/** Lets clients into a server, on this port or another one that is free: at once, or by the line that there is now. */
export async function openDoor(http: Server, wanted: number, line: Line) {
  const behind = await listen(http, 0);
  const door = createServer({ allowHalfOpen: true, noDelay: true }, client => {
    if (!line.delayMs && !line.bytesPerSecond) return void http.emit('connection', client);
    const server = connect({ port: behind, host: '127.0.0.1', allowHalfOpen: true, noDelay: true });
    carry(client, server, { delayMs: line.delayMs });
    carry(server, client, line);
  });
  const port = await listen(door, wanted).catch(() => listen(door, 0));
  return { port, close: () => door.close() };
}

import type { Server } from 'node:http';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * The quality of the connection between platform and clients. Each connection keeps the quality that it was opened
 * with.
 */
export interface Line {
  /** How long bytes take in each direction. */
  delayMs?: number;
  /** How much each connection can bring to a client. */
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

/**
 * Makes a server reachable on this port, or on a free one if it is in use. New connections have the present quality of
 * the line.
 */
export async function listenOn(http: Server, wanted: number, line: Line) {
  const behind = await listen(http, 0);
  const front = createServer({ allowHalfOpen: true, noDelay: true }, client => {
    if (!line.delayMs && !line.bytesPerSecond) return void http.emit('connection', client);
    const server = connect({ port: behind, host: '127.0.0.1', allowHalfOpen: true, noDelay: true });
    carry(client, server, { delayMs: line.delayMs });
    carry(server, client, line);
  });
  const port = await listen(front, wanted).catch(() => listen(front, 0));
  return { port, close: () => front.close() };
}

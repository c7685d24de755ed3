import { randomUUID } from 'node:crypto';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { ORIGIN } from './browser/origin';

/** A page comes at once. */
const EXPECTED_MS = 60_000;

/**
 * Where our pages fetch or leave what the browser's pipe carries badly. Every program on this machine can reach the port,
 * so each thing gets an address that nobody can guess and that works once.
 */
export class Loopback<Thing> {
  readonly #things = new Map<string, Thing>();
  readonly #server: Server;
  #base?: Promise<string>;

  constructor(meet: (thing: Thing, request: IncomingMessage, response: ServerResponse) => unknown) {
    this.#server = createServer((request, response) => {
      const { url = '' } = request;
      const thing = this.#things.get(url);
      this.#things.delete(url);
      if (thing === undefined) return void response.writeHead(404).end();
      response.setHeader('Access-Control-Allow-Origin', ORIGIN);
      meet(thing, request, response);
    }).unref();
  }

  /** Answers the thing's address. */
  async offer(thing: Thing) {
    const path = `/${randomUUID()}`;
    this.#things.set(path, thing);
    setTimeout(() => this.#things.delete(path), EXPECTED_MS).unref();
    return (await (this.#base ??= this.#listen())) + path;
  }

  #listen() {
    return new Promise<string>((resolve, reject) => {
      this.#server.once('error', reject);
      this.#server.listen(0, '127.0.0.1', () =>
        resolve(`http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`),
      );
    });
  }

  close() {
    this.#server.close();
    this.#server.closeAllConnections();
  }
}

import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import type { IncomingMessage, Server, ServerResponse } from 'node:http';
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
  #server?: Server;
  #base?: Promise<string>;

  constructor(private readonly meet: (thing: Thing, request: IncomingMessage, response: ServerResponse) => unknown) {}

  /** Answers the thing's address. */
  async offer(thing: Thing) {
    const path = `/${randomUUID()}`;
    this.#things.set(path, thing);
    setTimeout(() => this.#things.delete(path), EXPECTED_MS).unref();
    return (await (this.#base ??= this.#listen())) + path;
  }

  async #listen() {
    // Loaded when it is needed: it takes 15 ms, for which the browser would start later.
    const { createServer } = await import('node:http');
    const server = createServer((request, response) => {
      const { url = '' } = request;
      const thing = this.#things.get(url);
      this.#things.delete(url);
      if (thing === undefined) return void response.writeHead(404).end();
      response.setHeader('Access-Control-Allow-Origin', ORIGIN);
      this.meet(thing, request, response);
    }).unref();
    this.#server = server;
    server.listen(0, '127.0.0.1');
    await once(server, 'listening');
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  }

  close() {
    this.#server?.close();
    this.#server?.closeAllConnections();
  }
}

import type { SocketReply } from '../../shared/records';

/** What a page is answered while there is no link. */
export const connectError: SocketReply = { action: { status: 503, errcode: 'ConnectError' } };

/** The pages' requests that wait for a reply. Request and reply carry the same tracer. */
export class Requests {
  readonly #waiting = new Map<string, { isQuery: boolean; answer(reply: SocketReply): void }>();

  wait(tracer: string, isQuery: boolean) {
    return new Promise<SocketReply>(resolve => {
      // Two requests of the same millisecond can have the same tracer: both get the first reply.
      const earlier = this.#waiting.get(tracer);
      const answer = (reply: SocketReply) => {
        earlier?.answer(reply);
        resolve(reply);
      };
      this.#waiting.set(tracer, { isQuery, answer });
    });
  }

  answer(tracer: string, reply: SocketReply) {
    this.#waiting.get(tracer)?.answer(reply);
    this.#waiting.delete(tracer);
  }

  /**
   * The connection is lost, and with it the replies. Queries are answered with an error; changes keep waiting, since
   * the server may have carried them out.
   */
  giveUpQueries() {
    for (const [tracer, { isQuery }] of this.#waiting) if (isQuery) this.answer(tracer, connectError);
  }
}

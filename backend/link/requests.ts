import type { SocketReply } from '../../shared/records';

/** What a page is answered while there is no link. */
export const connectError: SocketReply = { action: { status: 503, errcode: 'ConnectError' } };

/** Requests of pages that wait for the server's reply, found by the tracer that both carry. */
export class Requests {
  readonly #waiting = new Map<string, { isQuery: boolean; answer(reply: SocketReply): void }>();

  wait(tracer: string, isQuery: boolean) {
    return new Promise<SocketReply>(resolve => {
      // Two requests of one millisecond can share a tracer: the first reply is for both.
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

  /** The connection is gone, and replies with it. What became of a change isn't known, so its page waits on. */
  giveUpQueries() {
    for (const [tracer, { isQuery }] of this.#waiting) if (isQuery) this.answer(tracer, connectError);
  }
}

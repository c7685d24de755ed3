import { setTimeout as sleep } from 'node:timers/promises';
import { drawingMs } from '../pictures';

const MOST_AT_ONCE = 6;
/** A picture that takes no longer than this is an ordinary one. */
const ORDINARY_MS = 100;
/** What takes no longer than this together needn't wait: a text may have fifty ordinary pictures. */
const SOON_MS = { ordinary: 6000, large: 500 };

/**
 * Fetches pictures in others' texts a few at a time, and hands them out at half the speed at which a page draws them, so
 * that it can answer its user in between.
 */
export class PictureTurns {
  readonly #waiting: (() => void)[] = [];
  #running = 0;
  #freeAt = 0;

  async take<Reply extends { body?: Buffer | string }>(fetch: () => Promise<Reply>) {
    if (this.#running === MOST_AT_ONCE) await new Promise<void>(start => this.#waiting.push(start));
    else this.#running++;
    try {
      const reply = await fetch();
      const timeMs = drawingMs(reply.body);
      const now = performance.now();
      const startsAt = Math.max(now, this.#freeAt);
      if (Number.isFinite(timeMs)) this.#freeAt = startsAt + 2 * timeMs;
      await sleep(Math.max(0, startsAt - now - (timeMs > ORDINARY_MS ? SOON_MS.large : SOON_MS.ordinary)));
      return reply;
    } finally {
      const next = this.#waiting.shift();
      if (next) next();
      else this.#running--;
    }
  }
}

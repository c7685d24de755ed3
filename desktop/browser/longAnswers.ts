import { JsonText } from '../../shared/messages';
import { Loopback } from '../loopback';
import type { BackEndMessage } from '../page/end';

/** From this length on it is faster, and holds up neither side, when the page fetches an answer. */
const LONG = 150_000;

/**
 * Long answers on their way to a page. The browser's pipe takes texts alone, each escaped once for every layer: 9 MB kept
 * a page and the back end's loop waiting for seconds. So the page fetches them.
 */
export class LongAnswers {
  readonly #loopback = new Loopback<string | Uint8Array>((answer, _, response) =>
    response.setHeader('Cache-Control', 'no-store').end(answer),
  );

  /** What the page is sent: the answer itself, or where it lies. */
  async pack(id: number, data: unknown): Promise<BackEndMessage> {
    const json = data instanceof JsonText ? data.source : JSON.stringify(data);
    if (json === undefined || (typeof json === 'string' && json.length < LONG)) return { id, data };
    return { id, address: await this.#loopback.offer(json) };
  }

  close = () => this.#loopback.close();
}

import { JsonText } from '../../shared/contract';
import { Loopback } from '../loopback';
import type { BackEndMessage } from '../page/end';
import type { Reply } from './origin';

/**
 * From this many characters on it is faster when the page fetches the answer, and neither side stands still meanwhile.
 */
const LONG = 150_000;

/**
 * Serves long answers for a page to fetch. The pipe to the browser takes only texts, which are escaped several times on
 * their way: 9 MB would stop the page and the back end for seconds.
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

  /** The same for a picture: an element is led to where a large one lies. */
  async packPicture(reply: Reply): Promise<Reply> {
    const { status, body = '' } = reply;
    if (status !== 200 || body.length < LONG) return reply;
    return { status: 302, headers: { location: await this.#loopback.offer(body) } };
  }

  close = () => this.#loopback.close();
}

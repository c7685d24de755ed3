import { AUTO_LOGIN_INFO, type AutoLoginInfo, type HttpReply, type HttpRequest, toToken } from '../../shared/records';
import { readJson, requestHttp } from '../http';
import { log } from '../log';
import type { SettingsStore } from './settingsStore';

const MOST_KEPT = 20;
const AGAIN_MS = 1000;

/**
 * Sends the pages' requests. Each token is renewed only once: a page that still has an old one gets the reply from then.
 * The renewed token is also put into the record that signs in at the next start: the old one is used up, and the page
 * that has asked may be closed by now.
 */
export class Renewals {
  /** The replies, by the access token that was renewed. */
  readonly #replies = new Map<string, Promise<HttpReply>>();
  /** The newest record, while there is no room for it, and the one that is stored in its place. */
  #unsaved?: { record: AutoLoginInfo; replaced?: AutoLoginInfo };

  constructor(private readonly store: Pick<SettingsStore, 'get' | 'set'>) {}

  request = ({ renews, ...request }: HttpRequest) =>
    renews === undefined ? requestHttp(request) : (this.#replies.get(renews) ?? this.#renew(renews, request));

  #renew(renews: string, request: HttpRequest) {
    const reply = requestHttp(request).then(answer => {
      if (!this.#keep(renews, answer)) this.#replies.delete(renews);
      return answer;
    });
    this.#replies.set(renews, reply);
    const [oldest = ''] = this.#replies.keys();
    if (this.#replies.size > MOST_KEPT) this.#replies.delete(oldest);
    return reply;
  }

  /** Only a sign-in makes the record: whoever has signed out meanwhile, or somebody else, isn't put back into it. */
  #keep(renews: string, answer: HttpReply) {
    const newest = this.#newest;
    const token = toToken(readJson(answer), newest?.authInfo);
    if (token && newest?.authInfo.access_token === renews) this.#save({ ...newest, authInfo: token });
    return token;
  }
  /** Tries again as long as that fails, since a full disk may have room later. */
  #save(record: AutoLoginInfo) {
    const replaced = this.#stored;
    try {
      this.store.set(AUTO_LOGIN_INFO, record);
      this.#unsaved = undefined;
    } catch (error) {
      if (!this.#unsaved) log.error('the next start would have to ask for the password', error);
      this.#unsaved = { record, replaced };
      setTimeout(() => this.#newest === record && this.#save(record), AGAIN_MS).unref();
    }
  }

  get #stored() {
    return this.store.get(AUTO_LOGIN_INFO) as AutoLoginInfo | undefined;
  }
  get #newest() {
    return this.#unsaved && this.#unsaved.replaced === this.#stored ? this.#unsaved.record : this.#stored;
  }

  /** Resolves once the next start can sign in: at once, unless its token is being renewed. */
  async end() {
    await this.#replies.get(this.#newest?.authInfo.access_token ?? '');
  }
}

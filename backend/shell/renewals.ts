import { forgetOldest } from '../../shared/forgetOldest';
import {
  AUTO_LOGIN_INFO,
  type AutoLoginInfo,
  type HttpReply,
  type HttpRequest,
  hasAgreed,
  toToken,
} from '../../shared/records';
import { readJson, requestHttp } from '../http';
import type { SettingsStore } from './settingsStore';

const MOST_KEPT = 20;

/**
 * Sends the pages' requests. Each token is renewed only once: a page that still has an old one gets the reply from then.
 * The renewed token is also put into the record that signs in at the next start: the old one is used up, and the page
 * that has asked may be closed by now.
 */
export class Renewals {
  /** The replies, by the access token that was renewed. */
  readonly #replies = new Map<string, Promise<HttpReply>>();

  constructor(private readonly store: Pick<SettingsStore, 'get' | 'set'>) {}

  request = ({ renews, ...request }: HttpRequest) =>
    renews === undefined ? requestHttp(request) : (this.#replies.get(renews) ?? this.#renew(renews, request));

  #renew(renews: string, request: HttpRequest) {
    const reply = requestHttp(request).then(answer => {
      if (!this.#keep(renews, answer)) this.#replies.delete(renews);
      return answer;
    });
    this.#replies.set(renews, reply);
    forgetOldest(this.#replies, MOST_KEPT);
    return reply;
  }

  /** Only a sign-in makes the record: whoever has signed out meanwhile, or somebody else, isn't put back into it. */
  #keep(renews: string, answer: HttpReply) {
    const stored = this.#stored;
    const said = readJson(answer);
    // As the pages judge it: what is no token to them has to be asked for again.
    const token = hasAgreed(answer.status, said) ? toToken(said, stored?.authInfo) : undefined;
    if (token && stored?.authInfo.access_token === renews)
      this.store.set(AUTO_LOGIN_INFO, { ...stored, authInfo: token } satisfies AutoLoginInfo);
    return token;
  }
  get #stored() {
    const stored = this.store.get(AUTO_LOGIN_INFO) as AutoLoginInfo | undefined;
    return stored?.authInfo && stored; // earlier versions may have left something else
  }

  /** Resolves once the next start can sign in: at once, unless its token is being renewed. */
  async end() {
    await this.#replies.get(this.#stored?.authInfo.access_token ?? '');
  }
}

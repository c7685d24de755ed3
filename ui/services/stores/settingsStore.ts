import { desktop } from '../../../desktop/page';
import type { SettingsStoreName } from '../../../shared/messages';
import { logger } from '../logger';
import { getCurrentEnterprise } from '../session/identity';
import { session } from '../session/state';

/**
 * Small values that the back end keeps for all windows and for the next start. A store that fails counts as empty: none
 * of these values is worth interrupting the user's work for.
 */
class Store {
  /** What `getOnce` has read, with the changes that this window has made since. */
  readonly #held = new Map<string, unknown>();

  constructor(private readonly store: SettingsStoreName) {}

  /** With `isPersonal` the value belongs to the signed-in user in the current enterprise. */
  setData(key: string, value: unknown, isPersonal = false) {
    const fullKey = this.#keyOf(key, isPersonal);
    if (!fullKey) return logger.error(`"${key}" is not kept: nobody is there whom it belongs to`);
    if (this.#held.has(fullKey)) this.#held.set(fullKey, value);
    this.#try(() => desktop.callNow('settings-set', { store: this.store, key: fullKey, value }));
  }
  getData(key: string, isPersonal = false): unknown {
    const fullKey = this.#keyOf(key, isPersonal);
    return fullKey && this.#try(() => desktop.callNow('settings-get', { store: this.store, key: fullKey }));
  }
  /**
   * Reads a personal value from the store only once. Each read stops the page until the back end answers, which is too
   * long for what is needed at every key press or for every card.
   */
  getOnce(key: string): unknown {
    const fullKey = this.#keyOf(key, true);
    if (!fullKey) return undefined;
    if (!this.#held.has(fullKey)) this.#held.set(fullKey, this.getData(fullKey));
    return this.#held.get(fullKey);
  }
  deleteData(key: string, isPersonal = false) {
    const fullKey = this.#keyOf(key, isPersonal);
    if (!fullKey) return;
    this.#held.delete(fullKey);
    this.#try(() => desktop.callNow('settings-delete', { store: this.store, key: fullKey }));
  }
  clearStore() {
    this.#held.clear();
    this.#try(() => desktop.callNow('settings-clear', { store: this.store }));
  }

  #keyOf(key: string, isPersonal: boolean) {
    if (!isPersonal) return key || undefined;
    const user = session.profile?.id;
    const enterprise = getCurrentEnterprise();
    return key && user && enterprise ? `${user}_${enterprise}_${key}` : undefined;
  }

  #try<Value>(run: () => Value) {
    try {
      return run();
    } catch (error) {
      logger.error(`the store ${this.store} can't be reached`, error);
      return undefined;
    }
  }
}

export const SettingsStore = new Store('config');
/** The only place for passwords and tokens. */
export const EncryptedStore = new Store('encryptionConfig');

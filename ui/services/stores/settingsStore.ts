import { desktop } from '../../../desktop/page';
import type { SettingsStoreName } from '../../../shared/messages';
import { logger } from '../logger';
import { getCurrentEnterprise } from '../session/identity';
import { session } from '../session/state';

/**
 * Small values that every window sees at once, and that outlive the program. What a window remembers is never worth
 * ending its work for: a store that fails is one that holds nothing.
 */
class Store {
  /** What `getOnce` has read, as this window has changed it since. */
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
  /** A personal value that every key press or every card asks for: the page stands still while it waits for the store. */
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

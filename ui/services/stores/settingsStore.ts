import { desktop } from '../../../desktop/page';
import type { SettingsStoreName } from '../../../shared/messages';
import { logger } from '../logger';
import { getCurrentEnterprise, getUid } from '../session/identity';

/** Small values that every window sees at once, and that outlive the program. */
class Store {
  constructor(private readonly store: SettingsStoreName) {}

  /** With `isPersonal` the value belongs to the signed-in user in the current enterprise. */
  setData(key: string, value: unknown, isPersonal = false) {
    this.#use(key, isPersonal, key => desktop.callNow('settings-set', { store: this.store, key, value }));
  }
  getData(key: string, isPersonal = false): unknown {
    return this.#use(key, isPersonal, key => desktop.callNow('settings-get', { store: this.store, key }));
  }
  deleteData(key: string, isPersonal = false) {
    this.#use(key, isPersonal, key => desktop.callNow('settings-delete', { store: this.store, key }));
  }
  clearStore() {
    this.#use('all', false, () => desktop.callNow('settings-clear', { store: this.store }));
  }

  getUserAndEnterprisePrefixKey(key: string) {
    const user = getUid();
    const enterprise = getCurrentEnterprise();
    return user && enterprise ? `${user}_${enterprise}_${key}` : undefined;
  }

  /** What a window remembers is never worth ending its work for: a store that fails is one that holds nothing. */
  #use<Value>(key: string, isPersonal: boolean, run: (key: string) => Value) {
    try {
      const fullKey = isPersonal ? this.getUserAndEnterprisePrefixKey(key) : key;
      if (key && fullKey) return run(fullKey);
      logger.error(`no key for "${key}" in the store ${this.store}`);
    } catch (error) {
      logger.error(`"${key}" in the store ${this.store} can't be reached`, error);
    }
  }
}

export const SettingsStore = new Store('config');
/** The only place for passwords and tokens. */
export const EncryptedStore = new Store('encryptionConfig');

import { desktop } from '../../../desktop/page';
import type { SettingsStoreName } from '../../../shared/contract';
import { logger } from '../logger';
import { getCurrentEnterprise } from '../session/identity';
import { session } from '../session/state';

const WRITE_AFTER_MS = 200;

/**
 * Small values that the back end keeps for all windows and for the next start. A store that fails counts as empty: none
 * of these values is worth interrupting the user's work for.
 */
class Store {
  /** What `getOnce` has read, with the changes that this window has made since. */
  readonly #held = new Map<string, unknown>();
  /** The keys of what is held, but not yet written. */
  readonly #unwritten = new Set<string>();
  #writing?: ReturnType<typeof setTimeout>;

  constructor(private readonly store: SettingsStoreName) {
    addEventListener('pagehide', () => this.#writeHeld());
  }

  /** With `isPersonal` the value belongs to the signed-in user in the current enterprise. */
  setData(key: string, value: unknown, isPersonal = false) {
    const fullKey = this.#keyOf(key, isPersonal);
    if (!fullKey) return logger.error(`"${key}" is not kept: nobody is there whom it belongs to`);
    if (this.#held.has(fullKey)) this.#held.set(fullKey, value);
    this.#try(() => desktop.callNow('setSetting', { store: this.store, key: fullKey, value }));
  }
  getData(key: string, isPersonal = false): unknown {
    const fullKey = this.#keyOf(key, isPersonal);
    return fullKey && this.#try(() => desktop.callNow('getSetting', { store: this.store, key: fullKey }));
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
  /**
   * Sets a personal value that changes with each key press. It is written after a pause, or when the page closes, since
   * the page stands still as long.
   */
  setSoon(key: string, value: unknown) {
    const fullKey = this.#keyOf(key, true);
    if (!fullKey) return;
    this.#held.set(fullKey, value);
    this.#unwritten.add(fullKey);
    clearTimeout(this.#writing);
    this.#writing = setTimeout(() => this.#writeHeld(), WRITE_AFTER_MS);
  }
  #writeHeld() {
    for (const key of this.#unwritten) if (this.#held.has(key)) this.setData(key, this.#held.get(key));
    this.#unwritten.clear();
  }
  deleteData(key: string, isPersonal = false) {
    const fullKey = this.#keyOf(key, isPersonal);
    if (!fullKey) return;
    this.#held.delete(fullKey);
    this.#try(() => desktop.callNow('deleteSetting', { store: this.store, key: fullKey }));
  }
  clearStore() {
    this.#held.clear();
    this.#try(() => desktop.callNow('clearSettings', { store: this.store }));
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

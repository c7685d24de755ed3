import type { Desktop, DesktopWindow, Undo } from '../../desktop/types';
import type { ShortcutKind } from '../../shared/contract';
import { log } from '../log';
import { showOrHide } from './windows/visibility';

export interface ShortcutPartners {
  focusedWindow(): DesktopWindow | undefined;
  captureScreen(): void;
  isDevelopment: boolean;
}

/** The program's system-wide shortcuts. Keys that another program has taken do nothing here. */
export class ShortcutManager {
  readonly registeredShortcutKeys: Partial<Record<ShortcutKind, string>> = {};
  /** What each key does. */
  readonly #actions = new Map<string, () => void>();
  /** Set while all shortcuts are suspended, because the user is typing a new one; called to end that. */
  #hold?: Undo;

  constructor(
    readonly services: Pick<Desktop['services'], 'registerShortcut' | 'unregisterShortcut'>,
    readonly partners: ShortcutPartners,
  ) {}

  init() {
    if (!this.partners.isDevelopment) return;
    void this.bindFunc('CommandOrControl+Alt+I', () => {
      log.info('developer tools opened by shortcut');
      this.partners.focusedWindow()?.openDeveloperTools();
    });
    void this.bindFunc('CommandOrControl+Shift+I', () => log.info('CommandOrControl+Shift+I pressed'));
  }

  /** Suspends all shortcuts, so that the window's page gets the keys, or resumes them. */
  hold(isHeld: boolean, window: DesktopWindow) {
    this.#hold?.();
    this.#hold = isHeld ? window.on('page-loading', () => this.hold(false, window)) : undefined;
    for (const [keys, run] of [...this.#actions])
      if (isHeld) this.services.unregisterShortcut(keys);
      else void this.bindFunc(keys, run);
  }

  /** Resolves with false when another program has taken the keys. */
  async bindFunc(keys: string, run: () => void) {
    this.#unbind(keys);
    this.#actions.set(keys, run);
    try {
      const isOurs = await this.services.registerShortcut(keys, run);
      if (this.#hold) this.services.unregisterShortcut(keys);
      if (!isOurs) log.info(`the keys ${keys} belong to another program`);
      return isOurs;
    } catch (error) {
      log.warn(`the keys ${keys} can't be used`, error);
      return false;
    }
  }

  #unbind(keys: string) {
    this.#actions.delete(keys);
    this.services.unregisterShortcut(keys);
  }

  registerScreenshotKey(keys: string) {
    return this.#replace('screenshot', keys, () => this.partners.captureScreen());
  }

  registerShowOrHideWindowKey(keys: string, window: DesktopWindow) {
    return this.#replace('showOrHideWindow', keys, () => window.isDestroyed || showOrHide(window));
  }

  /** Changes the keys of a shortcut. Without keys it has none any more. */
  async #replace(kind: ShortcutKind, keys: string, run: () => void) {
    const earlier = this.registeredShortcutKeys[kind];
    if (earlier) this.#unbind(earlier);
    this.registeredShortcutKeys[kind] = keys;
    return !keys || this.bindFunc(keys, run);
  }
}

import type { Desktop, DesktopWindow } from '../../desktop/types';
import type { ShortcutKind } from '../../shared/messages';
import { log } from '../log';
import { showOrHide } from './windows/visibility';

export interface ShortcutPartners {
  focusedWindow(): DesktopWindow | undefined;
  captureScreen(): void;
  isDevelopment: boolean;
}

/** The program's system-wide keys. A key that another program holds does nothing, as everywhere on the desktop. */
export class ShortcutManager {
  readonly registeredShortcutKeys: Partial<Record<ShortcutKind, string>> = {};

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

  /** False where the keys belong to another program. */
  async bindFunc(keys: string, run: () => void) {
    this.services.unregisterShortcut(keys);
    try {
      const isOurs = await this.services.registerShortcut(keys, run);
      if (!isOurs) log.info(`the keys ${keys} belong to another program`);
      return isOurs;
    } catch (error) {
      log.warn(`the keys ${keys} can't be used`, error);
      return false;
    }
  }

  registerScreenshotKey(keys: string) {
    return this.#replace('screenshot', keys, () => this.partners.captureScreen());
  }

  registerShowOrHideWindowKey(keys: string, window: DesktopWindow) {
    return this.#replace('showOrHideWindow', keys, () => window.isDestroyed || showOrHide(window));
  }

  /** Without keys the kind has no shortcut any more. */
  async #replace(kind: ShortcutKind, keys: string, run: () => void) {
    const earlier = this.registeredShortcutKeys[kind];
    if (earlier) this.services.unregisterShortcut(earlier);
    this.registeredShortcutKeys[kind] = keys;
    return !keys || this.bindFunc(keys, run);
  }
}

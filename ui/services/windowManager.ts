import type { ComponentType } from 'react';
import { desktop } from '../../desktop/page';
import type { ShortcutKind } from '../../shared/contract';
import type { WindowConfig, WindowInputs, WindowProps, WindowType } from '../../shared/records';
import { makeEmitter } from './emitter';

/** What a type of window shows. One that is kept for reuse gets another `input` when it is filled again. */
export type WindowView<Type extends WindowType> = ComponentType<{ input: WindowInputs[Type] }>;

/** One shortcut of the settings; `value` is its keys joined by "+", or "" for none. */
export interface ShortcutKeySetting {
  value: string;
  modifierKeys?: string[];
  primaryKey?: string;
  isDefault?: boolean;
}

/** Shortcuts that the screens of this window follow. */
interface ShortcutEvents {
  SendKey: string;
  GlobalSearchKey: ShortcutKeySetting;
}
const shortcuts = makeEmitter<ShortcutEvents>();

/** This window, the others, and what the desktop opens. */
export const WindowManager = {
  /** Fills the open window of this type unless `only` is false. Answers the id of a new one. */
  open: <Type extends WindowType>(type: Type, input: WindowInputs[Type], conf?: WindowConfig, only = true) =>
    desktop.call('openWindow', { type, props: { ...input }, conf, only }),

  /** What this window was opened with; fails where the back end knows nothing of it. */
  async getProps(): Promise<WindowProps> {
    const props = await desktop.call('props');
    if (!props) throw new Error("this window's start data is missing");
    return props;
  },

  showWindow: () => desktop.tell('showWindow'),
  hideWindow: () => desktop.tell('hideWindow'),
  maximize: () => desktop.tell('maximize'),
  unmaximize: () => desktop.tell('unmaximize'),
  minimize: () => desktop.tell('minimize'),
  close: (id?: number) => desktop.tell('close', id),
  /** Hears whether the window has its normal size. Returns the function that ends the listening. */
  onWinState(run: (isNormalSize: boolean) => void) {
    const ends = [desktop.on('maximize', () => run(false)), desktop.on('unmaximize', () => run(true))];
    return () => {
      for (const end of ends) end();
    };
  },

  openFolder: (dir: string, filename: string) => desktop.tell('openFolder', { dir, filename }),
  openFileFolder: (dir: string, filename: string) => desktop.tell('openFileFolder', { dir, filename }),
  openItem: (fullPath: string) => desktop.tell('openFile', { fullPath }),
  openUrlByDefaultBrowser: (url: string) => desktop.tell('openUrlByDefaultBrowser', { url }),

  /** Keys that work in every program; an empty text takes them back. False where another program holds them. */
  registerShortcut: async (type: ShortcutKind, shortcutKey: string) =>
    (await desktop.call('registerShortcut', { type, shortcutKey })) !== false,
  /** All of them rest meanwhile. */
  holdShortcuts: (isHeld: boolean) => desktop.tell('holdShortcuts', { isHeld }),
  listenShortcut: shortcuts.addListener,
  emitShortcut: shortcuts.emit,
};

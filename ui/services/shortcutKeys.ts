import { getMyLocalTenantConfig } from './session';
import { SettingsStore } from './stores/settingsStore';
import { isMac, letterOf } from './utils/keyboard';
import { type ShortcutKeySetting, WindowManager } from './windowManager';

/** The shortcuts of a user in an enterprise. */
export interface EnterpriseShortcutKeys {
  sendMsgKey: ShortcutKeySetting;
  globalSearchKey: ShortcutKeySetting;
  showOrHideWindowKey: ShortcutKeySetting;
  screenshotKey: ShortcutKeySetting;
}
type Name = keyof EnterpriseShortcutKeys;

const STORED = 'enterpriseShortcutKeys';

/** What the modifiers are called in a stored shortcut. */
const MODIFIERS = isMac
  ? { Ctrl: 'Meta', Alt: 'Option', Shift: 'Shift', Control: 'Control' }
  : { Ctrl: 'Ctrl', Alt: 'Alt', Shift: 'Shift', Control: 'Control' };

const keys = (primaryKey: string, ...modifierKeys: string[]): ShortcutKeySetting => ({
  value: [...modifierKeys, primaryKey].join('+'),
  modifierKeys,
  primaryKey,
  isDefault: true,
});
const DEFAULTS: EnterpriseShortcutKeys = {
  sendMsgKey: { ...keys(''), value: 'Enter' },
  globalSearchKey: keys('f', MODIFIERS.Ctrl),
  showOrHideWindowKey: keys(''),
  screenshotKey: keys('a', MODIFIERS.Ctrl, MODIFIERS.Shift),
};

/** Whether the keys are free for a shortcut: nobody types with them, and they don't mean "copy", "paste" or the like. */
export const isFree = (value: string) =>
  !value || (/^(Ctrl|Alt|Meta|Option|Control)\+/.test(value) && !/^(Ctrl|Meta)\+[acvxz]$/.test(value));

type KeyPress = Pick<KeyboardEvent, 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'keyCode'>;

/** A pressed key as a shortcut would be stored: only letters and digits count beside modifiers. */
export function shortcutOf(press: KeyPress): Required<ShortcutKeySetting> {
  const { metaKey, ctrlKey, altKey, shiftKey } = press;
  const modifierKeys = [
    metaKey && isMac && MODIFIERS.Ctrl, // elsewhere that key belongs to the desktop
    ctrlKey && (isMac ? MODIFIERS.Control : MODIFIERS.Ctrl),
    altKey && MODIFIERS.Alt,
    shiftKey && MODIFIERS.Shift,
  ].filter(name => name !== false);
  const primaryKey = letterOf(press);
  return { value: [...modifierKeys, primaryKey].filter(Boolean).join('+'), modifierKeys, primaryKey, isDefault: false };
}

function getEnterpriseShortcutKeys(): EnterpriseShortcutKeys {
  const stored = (SettingsStore.getOnce(STORED) ?? {}) as Partial<EnterpriseShortcutKeys>;
  const read = (name: Name) => {
    const kept = stored[name] ?? DEFAULTS[name];
    const setting = name !== 'sendMsgKey' && !isFree(kept.value) ? DEFAULTS[name] : kept;
    return [name, { ...setting, isDefault: setting.value === DEFAULTS[name].value }];
  };
  return Object.fromEntries((Object.keys(DEFAULTS) as Name[]).map(read));
}

const store = (name: Name, setting: ShortcutKeySetting) =>
  SettingsStore.setData(STORED, { ...getEnterpriseShortcutKeys(), [name]: setting }, true);

/** The user's shortcuts, and what follows when one changes. */
export const ShortcutKeyManager = {
  getEnterpriseShortcutKeys,
  getIsShortcutKeyResetDefault: () => Object.values(getEnterpriseShortcutKeys()).every(({ isDefault }) => isDefault),
  getSendMsgShortcutKey: () => getEnterpriseShortcutKeys().sendMsgKey,
  getGlobalSearchShortcutKey: () => getEnterpriseShortcutKeys().globalSearchKey,
  getScreenshotShortcutKey: () => getEnterpriseShortcutKeys().screenshotKey,

  setSendMsgShortcutKey(setting: ShortcutKeySetting) {
    store('sendMsgKey', setting);
    WindowManager.emitShortcut('SendKey', setting.value);
  },
  setGlobalSearchShortcutKey(setting: ShortcutKeySetting) {
    store('globalSearchKey', setting);
    WindowManager.emitShortcut('GlobalSearchKey', setting);
  },
  setShowOrHideWindowShortcutKey(setting: ShortcutKeySetting) {
    store('showOrHideWindowKey', setting);
    return ShortcutKeyManager.registerShowOrHideWindowShortcutKey();
  },
  setScreenshotShortcutKey(setting: ShortcutKeySetting) {
    store('screenshotKey', setting);
    return ShortcutKeyManager.registerScreenshotShortcutKey();
  },
  resetShortcutKeysDefault() {
    SettingsStore.deleteData(STORED, true);
    WindowManager.emitShortcut('SendKey', DEFAULTS.sendMsgKey.value);
    void ShortcutKeyManager.registerShowOrHideWindowShortcutKey();
    void ShortcutKeyManager.registerScreenshotShortcutKey();
  },

  // These two work while any program has the keyboard, unless another one holds the keys: then they answer false.
  registerShowOrHideWindowShortcutKey: () =>
    WindowManager.registerShortcut('showOrHideWindow', getEnterpriseShortcutKeys().showOrHideWindowKey.value),
  /** Takes the shortcut back where the tenant doesn't let pictures be sent. */
  registerScreenshotShortcutKey() {
    const isAllowed = getMyLocalTenantConfig().enable_image_send !== 0;
    return WindowManager.registerShortcut(
      'screenshot',
      isAllowed ? getEnterpriseShortcutKeys().screenshotKey.value : '',
    );
  },

  /** As people read it: "Ctrl+F". */
  getDisplayShortcutValue: (value: string) =>
    value.replace(/(^|\+)([a-z])$/, (_, before, letter: string) => before + letter.toUpperCase()).replace('Meta', '⌘'),
};

import type { DesktopWindow } from '../../desktop/types';
import type { Handlers, SettingsStoreName, ShellContract } from '../../shared/contract';
import type { AppTheme, DeploymentSettings } from '../../shared/records';
import { log } from '../log';
import type { ScreenCapture } from './capture';
import type { MenuManager } from './menuManager';
import type { PingLog } from './networkChecks';
import { encryptRSA } from './passwords';
import type { Renewals } from './renewals';
import type { SettingsStore } from './settingsStore';
import type { ShortcutManager } from './shortcutManager';
import { openWindow } from './windows/openWindow';
import { bringUp, hide, showOrHide } from './windows/visibility';
import { themeBackground } from './windows/windowConfig';
import type { WindowFactory } from './windows/windowFactory';
import { isReuseType, secondaryTypes } from './windows/windowTypes';

/** The main window's background while the assistant's panel opens or closes. */
const assistantBackground: Record<AppTheme, string> = { light: '#d5e2f2', dark: '#232733', green: '#266799' };

export interface ShellManagers {
  windows: WindowFactory;
  menuManager: MenuManager;
  capture: ScreenCapture;
  shortcutManager: ShortcutManager;
  pingLog: PingLog;
  renewals: Renewals;
  pictures: DeploymentSettings['pictures'];
  /** The settings that pages keep here. */
  stores: Record<SettingsStoreName, SettingsStore>;
  version: string;
  relaunch(): void;
}

/** Everything that pages ask of the windows, the tray, the settings and the program itself. */
export function shellHandlers(managers: ShellManagers): Handlers<ShellContract, DesktopWindow> {
  const { windows, menuManager, capture, shortcutManager, pingLog, renewals, pictures, stores, version, relaunch } =
    managers;
  const { desktop } = windows;

  const main = () => windows.find('main');
  const secondaryWindows = () => windows.findAll(secondaryTypes);
  const isMain = (window: DesktopWindow) => window === main();

  function changeTheme(appTheme: AppTheme) {
    windows.options.themeStore.set('appTheme', appTheme);
    windows.updateNativeTheme();
    main()?.setBackgroundColor(themeBackground[appTheme]);
    for (const window of secondaryWindows()) {
      window.tell('themeChanged', { appTheme });
      window.setBackgroundColor(themeBackground[appTheme]);
    }
  }

  /** Closes a window. The main window and those kept for reuse stay there when their own close button is clicked. */
  async function close(from: DesktopWindow, id?: number) {
    const window = id ? windows.getWinById(id) : from;
    const type = window && windows.getProps(window.id)?.type;
    if (window === from && type === 'main') windows.options.mainClosed(from);
    else if (window === from && type && isReuseType(type)) {
      windows.hideReuseWindow(from);
      from.tell('clearWindow');
    } else if (!window || (await window.mayLeave())) windows.close(window?.id ?? id);
  }

  return {
    tells: {
      maximize: (_, from) => from.maximize(),
      unmaximize: (_, from) => from.unmaximize(),
      minimize: (_, from) => from.minimize(),
      // Without a tray icon, only the taskbar leads back to the main window.
      hideWindow: (_, from) => (isMain(from) && !menuManager.isTrayShown ? from.minimize() : hide(from)),
      showWindow: (_, from) => bringUp(from),
      showOrHideWindow: (_, from) => showOrHide(from),
      hideAndDestroy: async (_, from) => {
        if (await from.mayLeave()) from.destroy();
      },
      close: (id, from) => close(from, id),
      // When another window is reloaded, the main window is reloaded too.
      reloadPage: (_, from) => {
        from.reload();
        if (!isMain(from)) main()?.reload();
      },
      openDeveloperTools: (_, from) => from.openDeveloperTools(),

      setImagePreviewWindowSize: ({ width, height }) =>
        windows.find('previewImage')?.setBounds({ width: Math.ceil(width), height: Math.ceil(height) }),
      willChangeEnterprise: () => windows.closeWindowWhileChangeEnterprise(),
      locateMessage: message => {
        windows.showMainWindow();
        main()?.tell('locateMessage', message);
      },
      openWebApp: request => main()?.tell('openWebApp', request),
      favoritesChanged: () => main()?.tell('favoritesChanged'),
      addCommonApp: app => main()?.tell('addCommonApp', app),
      commonAppAdded: outcome => windows.find('webAppSmallWindow')?.tell('commonAppAdded', outcome),
      screenCapture: source => {
        const window = windows.getWinById(windows.screenCaptureIds.at(-1));
        window?.setFullScreen(true);
        window?.tell('screenSource', source);
      },

      changeLocale: (language, from) => {
        menuManager.changeLocale(language.lang);
        for (const window of new Set([from, ...secondaryWindows()])) window.tell('changeLocale', language);
        windows.options.mainStore.set('lang', language.lang);
      },
      changeSendKey: (key, from) => {
        if (!isMain(from)) main()?.tell('changeSendKey', key);
      },
      themeChanged: (theme, from) => {
        if (!isMain(from)) main()?.tell('themeChanged', theme);
      },
      changeTheme: ({ appTheme }) => changeTheme(appTheme),
      restoreMainBackground: ({ appTheme }) => main()?.setBackgroundColor(themeBackground[appTheme]),
      holdShortcuts: ({ isHeld }, from) => shortcutManager.hold(isHeld, from),
      runBoots: ({ autoRun }) => desktop.services.setStartAtLogin(autoRun === 'on'),
      changeAutoHiddenWhenCapture: ({ autoHidden }) => {
        capture.autoHiddenWhenCapture = autoHidden;
      },

      flashTray: () => {
        if (main()?.isFocused === false) menuManager.flashTray();
      },
      showUnreadNumber: count => menuManager.showUnread(count),
      checkLocalNet: ({ url, errorUrl }, from) => pingLog.pingNet(url, from, errorUrl),

      signOut: relaunch,
      forceSignOut: relaunch,
    },
    calls: {
      registerShortcut: ({ type, shortcutKey }, from) =>
        type === 'screenshot'
          ? shortcutManager.registerScreenshotKey(shortcutKey)
          : shortcutManager.registerShowOrHideWindowKey(shortcutKey, from),
      platform: () => desktop.platform,
      openWindow: request => openWindow(windows, request),
      props: (_, from) => windows.getProps(from.id) ?? false,
      state: (_, from) => windows.getWinState(from.id),
      path: name => desktop.folder(name),
      source: () => pictures,
      flashWindow: (_, from) => {
        if (!from.isFocused) from.flash(true);
        return !from.isFocused;
      },
      changeMainBackground: ({ appTheme }) => {
        main()?.setBackgroundColor(assistantBackground[appTheme]);
        return main() ? 'success' : '0';
      },
      showAssistantPanel: () => {
        const window = main();
        if (!window) return undefined;
        try {
          windows.assistantPanel.open(window);
          return 'success';
        } catch (error) {
          log.error('no room for the assistant', error);
          return 'failed';
        }
      },
      hideAssistantPanel: () => {
        const window = main();
        if (!window) return undefined;
        windows.assistantPanel.close(window);
        return 'success';
      },
      httpRequest: renewals.request,
      encryptRSA: encryptRSA,
    },
    callsNow: {
      platformSync: () => desktop.platform,
      currentVersion: () => version,
      getSetting: ({ store, key }) => stores[store].get(key),
      setSetting: ({ store, key, value }) => void stores[store].set(key, value),
      deleteSetting: ({ store, key }) => void stores[store].delete(key),
      clearSettings: ({ store }) => void stores[store].clear(),
    },
  };
}

import type {
  AppLocale,
  AppTheme,
  DeploymentSettings,
  HttpReply,
  HttpRequest,
  Message,
  OnlineLogEntry,
  OpenWindowRequest,
  Platform,
  WebAppOpenRequest,
  WindowProps,
  WindowState,
} from '../records';

/** Pages have two stores for settings, of which the second is encrypted. */
export type SettingsStoreName = 'config' | 'encryptionConfig';

export type ShortcutKind = 'screenshot' | 'showOrHideWindow';

type Theme = { appTheme: AppTheme };

/** Windows, tray, settings and the program itself. */
export type ShellContract = {
  tells: {
    // The sender's own window.
    maximize: undefined;
    unmaximize: undefined;
    minimize: undefined;
    hideWindow: undefined;
    showWindow: undefined;
    hideAndDestroy: undefined;
    reloadPage: undefined;
    openDeveloperTools: undefined;
    /** Closes the window with this id, or the sender's. The main window and those kept for reuse are only hidden. */
    close: number | undefined;

    // Other windows, reached through the back end.
    willChangeEnterprise: undefined;
    locateMessage: { msg: Message };
    openWebApp: WebAppOpenRequest;
    favoritesChanged: undefined;
    addCommonApp: { appItem: unknown };
    commonAppAdded: { notice: string };

    // Settings that concern several windows or the desktop.
    changeLocale: { lang: AppLocale };
    changeTheme: Theme;
    restoreMainBackground: Theme;
    /** Suspends all shortcuts while the user types a new one. */
    holdShortcuts: { isHeld: boolean };
    changeAutoHiddenWhenCapture: { autoHidden: boolean };

    flashTray: undefined;
    /** Shown beside the menu-bar icon and on the dock (macOS). */
    showUnreadNumber: number;
    /** The result comes as "onlineLog". */
    checkLocalNet: { url: string; errorUrl: string };

    // Starts the program again, signed out.
    signOut: undefined;
    forceSignOut: undefined;

    // No page of this program sends these.
    showOrHideWindow: undefined;
    runBoots: { autoRun: 'on' | 'off' };
    setImagePreviewWindowSize: { width: number; height: number };
    /** Tells a capture window which source to show. */
    screenCapture: unknown;
    changeSendKey: { SendKey: string };
    themeChanged: Theme;
  };
  calls: {
    /** Without a key the shortcut is removed. Answers false if another program has taken the keys. */
    registerShortcut: { data: { type: ShortcutKind; shortcutKey: string }; answer: boolean };
    /** Answers the id of a new window, or of a reused one that shows another picture. */
    openWindow: { data: OpenWindowRequest; answer: number };
    /** False for a window that was opened without data. */
    props: { answer: WindowProps | false };
    /** Draws attention to a new message. Answers whether the window wasn't focused. */
    flashWindow: { answer: boolean };
    changeMainBackground: { data: Theme; answer: 'success' | '0' };
    showAssistantPanel: { data: Theme; answer: 'success' | 'failed' };
    hideAssistantPanel: { data: Theme; answer: 'success' };
    /** All requests of pages to servers are sent by the back end. */
    httpRequest: { data: HttpRequest; answer: HttpReply };
    /** Encrypts a text under an RSA key (PEM) as Base64. Undefined if the key is unusable or too short for the text. */
    encryptRSA: { data: { text: string; key: string }; answer: string };

    // No page of this program sends these.
    platform: { answer: Platform };
    state: { answer: WindowState };
    /** The path of one of the desktop's well-known folders, by its name. */
    path: { data: string; answer: string };
    source: { answer: DeploymentSettings['pictures'] };
  };
  callsNow: {
    getSetting: { data: { store: SettingsStoreName; key: string }; answer: unknown };
    // Answered after the file is written, so that the page reads what it has set and a crash can't lose it.
    setSetting: { data: { store: SettingsStoreName; key: string; value: unknown } };
    deleteSetting: { data: { store: SettingsStoreName; key: string } };
    clearSettings: { data: { store: SettingsStoreName } };

    // No page of this program sends these.
    platformSync: { answer: Platform };
    currentVersion: { answer: string };
  };
  events: {
    // The window itself.
    maximize: undefined;
    unmaximize: undefined;

    // To the main window.
    mainWindowHidden: undefined;
    /** The signed-in main window has got the focus again. */
    mainWindowBack: undefined;
    /** The user has followed a "quoncloud://" link. */
    openLink: { url: string };
    /** A page wants to show the conversation with this id. */
    enterChannel: { cid: string };
    /** A hosted page wants to open a new window. */
    hostedWindowWanted: { webviewId: string; url: string };
    locateMessage: { msg: Message };
    openWebApp: WebAppOpenRequest;
    favoritesChanged: undefined;
    addCommonApp: { appItem: unknown };
    onlineLog: OnlineLogEntry;

    // To windows that are kept for reuse: new content, or the request to clear the old one.
    fillWindow: Record<string, unknown>;
    clearWindow: undefined;

    // To the windows for links and for light apps.
    showLink: { url: string };
    commonAppAdded: { notice: string };

    // Settings changed in another window.
    changeLocale: { lang: AppLocale };
    themeChanged: Theme;

    // No page of this program hears these.
    /** The user wants to close the window, and its type is configured to only report that. */
    closeWanted: undefined;
    screenSource: unknown;
    changeSendKey: { SendKey: string };
  };
};

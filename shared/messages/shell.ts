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
type Empty = Record<string, never>;

/** Windows, tray, settings and the program itself. */
export type ShellMessages = {
  tells: {
    // The sender's own window.
    maximized: undefined;
    unmaximize: undefined;
    minimize: undefined;
    hidew: undefined;
    showWindow: undefined;
    hideAndDestroy: undefined;
    'reload-page': undefined;
    'open-developer-tools': undefined;
    /** Closes the window with this id, or the sender's. The main window and those kept for reuse are only hidden. */
    close: number | undefined;

    // Other windows, reached through the back end.
    'will-change-enterprise': undefined;
    'locate-to-chat-from-chat-history': { msg: Message };
    'chat-history-view-approve-details': WebAppOpenRequest;
    'update-favorite-list-data': undefined;
    addCommonAppFromSmallWindow: { appItem: unknown };
    'addCommonApp-res': { notice: string };

    // Settings that concern several windows or the desktop.
    changeLocale: { lang: AppLocale };
    'app-theme-did-change': Theme;
    restoreMainWinBgColor: Theme;
    /** Suspends all shortcuts while the user types a new one. */
    holdShortcuts: { isHeld: boolean };
    changeAutoHiddenWhenCapture: { autoHidden: boolean };

    flashTray: undefined;
    /** Shown beside the menu-bar icon and on the dock (macOS). */
    'update-unread-number': number;
    /** The result comes as "online_logger". */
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
    'app-theme-changed': Theme;
  };
  calls: {
    /** Without a key the shortcut is removed. Answers false if another program has taken the keys. */
    registerShortcut: { data: { type: ShortcutKind; shortcutKey: string }; answer: boolean };
    /** Answers the id of a new window, or of a reused one that shows another picture. */
    'open-window': { data: OpenWindowRequest; answer: number };
    /** False for a window that was opened without data. */
    props: { answer: WindowProps | false };
    /** Draws attention to a new message. Answers whether the window wasn't focused. */
    flashWindow: { answer: boolean };
    changeMainWinBgColor: { data: Theme; answer: 'success' | '0' };
    changeWindowSizeToShowAiAgent: { data: Theme; answer: 'success' | 'failed' };
    changeWindowSizeAndHideAiAgent: { data: Theme; answer: 'success' };
    /** All requests of pages to servers are sent by the back end. */
    'http-request': { data: HttpRequest; answer: HttpReply };
    /** Encrypts a text under an RSA key (PEM) as Base64. Undefined if the key is unusable or too short for the text. */
    'encrypt-rsa': { data: { text: string; key: string }; answer: string };

    // No page of this program sends these.
    platform: { answer: Platform };
    state: { answer: WindowState };
    /** The path of one of the desktop's well-known folders, by its name. */
    path: { data: string; answer: string };
    source: { answer: DeploymentSettings['pictures'] };
  };
  callsNow: {
    'settings-get': { data: { store: SettingsStoreName; key: string }; answer: unknown };
    // Answered after the file is written, so that the page reads what it has set and a crash can't lose it.
    'settings-set': { data: { store: SettingsStoreName; key: string; value: unknown } };
    'settings-delete': { data: { store: SettingsStoreName; key: string } };
    'settings-clear': { data: { store: SettingsStoreName } };

    // No page of this program sends these.
    platformSync: { answer: Platform };
    update_currentVersion: { answer: string };
  };
  events: {
    // The window itself.
    maximize: undefined;
    unmaximize: undefined;

    // To the main window.
    'main-win-hide': undefined;
    /** The signed-in main window has got the focus again. */
    'main-win-back': undefined;
    /** The user has followed a "quoncloud://" link. */
    'app-open-url': { url: string };
    /** A page wants to show the conversation with this id. */
    'bexa-jump-channel': { cid: string };
    /** A hosted page wants to open a new window. */
    'handle-webview-new-window': { webviewId: string; url: string };
    'main-win-locate-to-chat': { msg: Message };
    'quon-open-window-notify-main-win': WebAppOpenRequest;
    'update-favorite-list-data': undefined;
    addCommonApp: { appItem: unknown };
    online_logger: OnlineLogEntry;

    // To windows that are kept for reuse: new content, or the request to clear the old one.
    'picture-preview-update-data': Record<string, unknown>;
    'preview-image-update-data': Record<string, unknown>;
    'chat-history-update-data': Record<string, unknown>;
    'video-player-update-data': Record<string, unknown>;
    'complex-forward-messages-update-data': Record<string, unknown>;
    'complex-favorite-chat-msg-detail-window-update-data': Record<string, unknown>;
    'picture-preview-windows-close': Empty;
    'preview-image-windows-close': Empty;
    'chat-history-windows-close': Empty;
    'video-player-windows-close': Empty;
    'complex-forward-messages-windows-close': Empty;
    'favorite-chat-msg-detail-close': Empty;
    'linkview-reload': { url: string };
    'addCommonAppFromSmallWindow-res': { notice: string };

    // Settings changed in another window.
    changeLocale: { lang: AppLocale };
    'app-theme-changed': Theme;

    // No page of this program hears these.
    /** The user wants to close the window, and its type is configured to only report that. */
    notot: undefined;
    screenSource: unknown;
    changeSendKey: { SendKey: string };
  };
};

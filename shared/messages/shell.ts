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

/** Which of the pages' two settings stores: the second is encrypted. */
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
    showOrHideWindow: undefined;
    hideAndDestroy: undefined;
    'reload-page': undefined;
    'open-developer-tools': undefined;
    /** The window of this id, else the sender's; the main window and those kept for reuse only hide. */
    close: number | undefined;

    // Other windows, reached through the back end.
    setImagePreviewWindowSize: { width: number; height: number };
    'will-change-enterprise': undefined;
    'locate-to-chat-from-chat-history': { msg: Message };
    'chat-history-view-approve-details': WebAppOpenRequest;
    'update-favorite-list-data': undefined;
    addCommonAppFromSmallWindow: { appItem: unknown };
    'addCommonApp-res': { notice: string };
    /** The source whose picture a capture window shows. */
    screenCapture: unknown;

    // Settings that more than one window or the desktop follows.
    changeLocale: { lang: AppLocale };
    changeSendKey: { SendKey: string };
    'app-theme-changed': Theme;
    'app-theme-did-change': Theme;
    restoreMainWinBgColor: Theme;
    /** While a shortcut is typed into a field of the settings, the ones that there are do nothing. */
    holdShortcuts: { isHeld: boolean };
    runBoots: { autoRun: 'on' | 'off' };
    changeAutoHiddenWhenCapture: { autoHidden: boolean };

    flashTray: undefined;
    /** Shown beside the menu-bar icon and on the dock (macOS). */
    'update-unread-number': number;
    /** The outcome comes as "online_logger". */
    checkLocalNet: { url: string; errorUrl: string };

    // The program starts anew, signed out.
    signOut: undefined;
    forceSignOut: undefined;
  };
  calls: {
    /** An empty key leaves the kind without a shortcut. Answers false where another program holds the keys. */
    registerShortcut: { data: { type: ShortcutKind; shortcutKey: string }; answer: boolean };
    platform: { answer: Platform };
    /** What "runBoots" has come to. */
    startsAtLogin: { answer: boolean };
    /** Answers the id of a new window, and of a picture window that got another picture. */
    'open-window': { data: OpenWindowRequest; answer: number };
    /** False for a window without start data. */
    props: { answer: WindowProps | false };
    state: { answer: WindowState };
    /** A well-known folder of the desktop by its name. */
    path: { data: string; answer: string };
    source: { answer: DeploymentSettings['pictures'] };
    /** A new message wants attention; answers whether the window lacks it. */
    flashWindow: { answer: boolean };
    changeMainWinBgColor: { data: Theme; answer: 'success' | '0' };
    changeWindowSizeToShowAiAgent: { data: Theme; answer: 'success' | 'failed' };
    changeWindowSizeAndHideAiAgent: { data: Theme; answer: 'success' };
    /** Every request of a page to a server goes out from the back end. */
    'http-request': { data: HttpRequest; answer: HttpReply };
  };
  callsNow: {
    platformSync: { answer: Platform };
    update_currentVersion: { answer: string };
    'settings-get': { data: { store: SettingsStoreName; key: string }; answer: unknown };
    // Answered once the file is written: a page reads back what it set, and no sudden end loses it.
    'settings-set': { data: { store: SettingsStoreName; key: string; value: unknown } };
    'settings-delete': { data: { store: SettingsStoreName; key: string } };
    'settings-clear': { data: { store: SettingsStoreName } };
  };
  events: {
    // The window itself.
    maximize: undefined;
    unmaximize: undefined;
    /** Its configured action "notify" ran. */
    notot: undefined;

    // To the main window.
    'main-win-hide': undefined;
    /** The signed-in main window has the focus again. */
    'main-win-back': undefined;
    /** A "quoncloud://" link reached the program. */
    'app-open-url': { url: string };
    /** A page asked for the conversation with this id. */
    'bexa-jump-channel': { cid: string };
    /** A hosted page wanted a new window. */
    'handle-webview-new-window': { webviewId: string; url: string };
    'main-win-locate-to-chat': { msg: Message };
    'quon-open-window-notify-main-win': WebAppOpenRequest;
    'update-favorite-list-data': undefined;
    addCommonApp: { appItem: unknown };
    online_logger: OnlineLogEntry;

    // To windows that are filled again: new content, and the sign to clear it.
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
    screenSource: unknown;

    // Settings changed in another window.
    changeLocale: { lang: AppLocale };
    changeSendKey: { SendKey: string };
    'app-theme-changed': Theme;
  };
};

import type { UserProfile } from '../records';

/** The signed-in user as light apps expect it: the profile, and some of its values under other names. */
export type WebAppUser = UserProfile & {
  state: 1;
  name: string;
  nameGlobal: string;
  pinyin: string;
  mobile?: string;
  email?: string;
  tenantId: string | number;
  /** The address of the user's picture. */
  head: string;
};

/**
 * Requests of hosted pages that the back end passes on to the main window, or to the window that shows the page. The
 * first answer counts. A page is known by the id of its view.
 */
export type WebAppMessages = {
  tells: {
    /** Null if the token can't be renewed any more. */
    'get-token-from-quon-res': string | null;
    'get-user-info-from-quon-res': WebAppUser;
    'get-app-lang-from-quon-res': { state: 1; data: 'en' | 'zh-Hans' };
    'quon-hide-or-show-nav-notify-main-win-res': { state: 1 };
    /** A message and the people of its conversation as JSON text, for the assistant's page. */
    'chat-assistant-register-listener-to-renderer-callback': { data: string };
  };
  calls: object;
  callsNow: object;
  events: {
    'get-token-from-quon': { key: 'request' };
    'get-user-info-from-quon': { key: 'request' };
    'get-app-lang-from-quon': { key: 'request' };
    /** Shows or hides the tool bar above the page. */
    'quon-hide-or-show-nav-notify-main-win': { webviewId: string; action: boolean };
    'quon-close-current-tab-notify-main-win': string;
    /** The assistant's page wants to get messages. */
    'chat-assistant-register-listener-to-renderer': unknown;
  };
};

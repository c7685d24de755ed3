import type { UserProfile } from '../records';

/** The signed-in user as light apps know them: the profile, and its values under the apps' own names. */
export type WebAppUser = UserProfile & {
  state: 1;
  name: string;
  nameGlobal: string;
  pinyin: string;
  mobile?: string;
  email?: string;
  tenantId: string | number;
  /** Address of the portrait. */
  head: string;
};

/**
 * What hosted pages ask of the program, as the back end hands it on: a question to the main window or to the window that
 * shows the page, whose first answer counts. A page is known by the id of its view.
 */
export type WebAppMessages = {
  tells: {
    /** Null once the token can't be renewed any more. */
    'get-token-from-quon-res': string | null;
    'get-user-info-from-quon-res': WebAppUser;
    'get-app-lang-from-quon-res': { state: 1; data: 'en' | 'zh-Hans' };
    'quon-hide-or-show-nav-notify-main-win-res': { state: 1 };
    /** JSON text of a message and the people of its conversation, for the assistant's page. */
    'chat-assistant-register-listener-to-renderer-callback': { data: string };
  };
  calls: object;
  callsNow: object;
  events: {
    'get-token-from-quon': { key: 'request' };
    'get-user-info-from-quon': { key: 'request' };
    'get-app-lang-from-quon': { key: 'request' };
    /** The tool bar above the page. */
    'quon-hide-or-show-nav-notify-main-win': { webviewId: string; action: boolean };
    'quon-close-current-tab-notify-main-win': string;
    /** The assistant's page is ready for messages. */
    'chat-assistant-register-listener-to-renderer': unknown;
  };
};

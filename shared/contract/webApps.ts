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
export type WebAppContract = {
  tells: {
    /** Null if the token can't be renewed any more. */
    getTokenAnswer: string | null;
    getUserInfoAnswer: WebAppUser;
    getAppLanguageAnswer: { state: 1; data: 'en' | 'zh-Hans' };
    showToolBarAnswer: { state: 1 };
    /** A message and the people of its conversation as JSON text, for the assistant's page. */
    tellAssistant: { data: string };
  };
  calls: object;
  callsNow: object;
  events: {
    getToken: { key: 'request' };
    getUserInfo: { key: 'request' };
    getAppLanguage: { key: 'request' };
    /** Shows or hides the tool bar above the page. */
    showToolBar: { webviewId: string; action: boolean };
    closeTab: string;
    /** The assistant's page wants to get messages. */
    followMessages: unknown;
  };
};

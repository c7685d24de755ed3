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

/** What light apps ask of the session: the back end hands a question to the main window and takes its first answer. */
export type WebAppMessages = {
  tells: {
    /** Null once the token can't be renewed any more. */
    'get-token-from-quon-res': string | null;
    'get-user-info-from-quon-res': WebAppUser;
    'get-app-lang-from-quon-res': { state: 1; data: 'en' | 'zh-Hans' };
  };
  calls: object;
  callsNow: object;
  events: {
    'get-token-from-quon': { key: 'request' };
    'get-user-info-from-quon': { key: 'request' };
    'get-app-lang-from-quon': { key: 'request' };
  };
};

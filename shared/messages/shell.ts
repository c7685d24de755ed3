import type { HttpReply, HttpRequest, Platform } from '../records';

/** Which of the pages' two settings stores: the second is encrypted. */
export type SettingsStoreName = 'config' | 'encryptionConfig';

/** Windows, tray, settings and the program itself. */
export type ShellMessages = {
  tells: {
    'settings-set': { store: SettingsStoreName; key: string; value: unknown };
    'settings-delete': { store: SettingsStoreName; key: string };
    'settings-clear': { store: SettingsStoreName };
  };
  calls: {
    platform: { answer: Platform };
    /** Every request of a page to a server goes out from the back end. */
    'http-request': { data: HttpRequest; answer: HttpReply };
  };
  callsNow: {
    platformSync: { answer: Platform };
    'settings-get': { data: { store: SettingsStoreName; key: string }; answer: unknown };
  };
  events: object;
};

import type { Enterprise } from '../../../shared/records';
import { getLocalStorageKeySuffix } from '../session/identity';
import { session } from '../session/state';
import * as autoLogin from './autoLogin';
import { EncryptedStore, SettingsStore } from './settingsStore';

/** Holds the unfinished answers to task cards, by the card's id. */
const SUPERVISE_DRAFTS = 'supervise-edit-local-store-key';
const superviseDrafts = () => (EncryptedStore.getOnce(SUPERVISE_DRAFTS) ?? {}) as Record<string, unknown>;

const HISTORY = 'search-key-local-store-key';
const HISTORY_LENGTH = 10;
const searchHistory = () => (SettingsStore.getData(HISTORY, true) ?? []) as string[];
const saveSearchHistory = (keywords: string[]) =>
  SettingsStore.setData(HISTORY, keywords.slice(0, HISTORY_LENGTH), true);

/** Empty before anybody has signed in; under an empty key the store neither keeps nor finds anything. */
const lastEnterpriseKey = () =>
  session.profile ? `${session.profile.id}${getLocalStorageKeySuffix()}_user_last_selected_enterpriseId` : '';

const passwordKey = (loginName: string) => `password_${loginName}${getLocalStorageKeySuffix()}`;

/** What people find again at the next start, each by its name. */
export const LocalStoreManager = {
  ...autoLogin,

  saveSuperviseDraft: (id: string, draft: unknown) =>
    EncryptedStore.setSoon(SUPERVISE_DRAFTS, { ...superviseDrafts(), [id]: draft }),
  getSuperviseDraft: (id: string) => superviseDrafts()[id] ?? null,
  deleteSuperviseDraft(id: string) {
    const { [id]: _, ...others } = superviseDrafts();
    EncryptedStore.setData(SUPERVISE_DRAFTS, others, true);
  },

  saveUserLastSelectedEnterpriseId: (id: Enterprise['id']) => SettingsStore.setData(lastEnterpriseKey(), id),
  getUserLastSelectedEnterpriseId: () => SettingsStore.getData(lastEnterpriseKey()) as Enterprise['id'] | undefined,
  clearUserLastSelectedEnterpriseId: () => SettingsStore.deleteData(lastEnterpriseKey()),

  getSearchHistoryKeywords: searchHistory,
  /** The newest comes first, and each once. */
  addSaveSearchHistoryKeyword(keyword?: string) {
    if (keyword) saveSearchHistory([...new Set([keyword, ...searchHistory()])]);
  },
  deleteSearchHistoryKeyword: (keyword: string) => saveSearchHistory(searchHistory().filter(one => one !== keyword)),
  deleteAllSearchHistoryKeywords: () => saveSearchHistory([]),

  saveRememberedPassword: (loginName: string, password: string) =>
    EncryptedStore.setData(passwordKey(loginName), password),
  getRememberedPassword(loginName: string) {
    const key = passwordKey(loginName);
    const kept = EncryptedStore.getData(key) as string | undefined;
    const legible = localStorage.getItem(key); // older versions kept passwords here, unencrypted
    if (kept || !legible) return kept;
    EncryptedStore.setData(key, legible);
    localStorage.removeItem(key);
    return legible;
  },
  removeRememberedPassword(loginName: string) {
    EncryptedStore.deleteData(passwordKey(loginName));
    localStorage.removeItem(passwordKey(loginName));
  },

  /** Empties both stores, whatever lies in them. */
  clearAllCaches() {
    SettingsStore.clearStore();
    EncryptedStore.clearStore();
  },
};

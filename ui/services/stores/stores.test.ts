import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { setSession } from '../session/state';
import { LocalStoreManager as manager } from './localStoreManager';
import { EncryptedStore, SettingsStore } from './settingsStore';

const enter = (id: number, enterprise: string) => setSession({ profile: { id }, currentEnterprise: enterprise });

test('what belongs to a person is found by that person in that enterprise alone', () => {
  setSession({ profile: undefined });
  SettingsStore.setData('width', 1, true);
  manager.saveUserLastSelectedEnterpriseId('9');
  manager.addSaveSearchHistoryKeyword('early');

  enter(7, '12');
  expect([SettingsStore.getData('width', true), manager.getUserLastSelectedEnterpriseId()]).toEqual([
    undefined,
    undefined,
  ]);
  manager.saveSuperviseDraft('card', 'draft');
  manager.saveUserLastSelectedEnterpriseId('12');
  SettingsStore.setData('width', 2, true);
  expect(SettingsStore.getData('7_12_width')).toBe(2);

  enter(7, '13');
  expect([manager.getSuperviseDraft('card'), SettingsStore.getData('width', true)]).toEqual([null, undefined]);
  expect(manager.getUserLastSelectedEnterpriseId()).toBe('12');
  setSession({ bindEnterpriseInfo: { code: 'A' } });
  expect(manager.getUserLastSelectedEnterpriseId()).toBeUndefined();
  setSession({ bindEnterpriseInfo: undefined });
  enter(7, '12');
  expect(manager.getSuperviseDraft('card')).toBe('draft');
});

test('the search history keeps the newest ten, each once', () => {
  enter(1, '1');
  for (const keyword of ['c', 'b', 'a', 'b', '', undefined]) manager.addSaveSearchHistoryKeyword(keyword);
  expect(manager.getSearchHistoryKeywords()).toEqual(['b', 'a', 'c']);
  for (let count = 1; count <= 8; count++) manager.addSaveSearchHistoryKeyword(String(count));
  expect(manager.getSearchHistoryKeywords()).toEqual(['8', '7', '6', '5', '4', '3', '2', '1', 'b', 'a']);
  manager.deleteSearchHistoryKeyword('8');
  expect(manager.getSearchHistoryKeywords()).toHaveLength(9);
});

test('a password that an older version kept in plain text moves into the encrypted store', () => {
  localStorage.setItem('password_li', 'secret');
  expect(manager.getRememberedPassword('li')).toBe('secret');
  expect(localStorage.getItem('password_li')).toBeNull();
  expect([manager.getRememberedPassword('li'), EncryptedStore.getData('password_li')]).toEqual(['secret', 'secret']);
  manager.removeRememberedPassword('li');
  expect(manager.getRememberedPassword('li')).toBeUndefined();
});

test('a store that fails takes nothing with it, and the window still knows its own drafts', () => {
  enter(1, '1');
  expect(manager.getAutoLoginState()).toBe(true);
  manager.saveAutoLoginState(false);
  expect(manager.getAutoLoginState()).toBe(false);
  for (const name of ['getSetting', 'setSetting'])
    memoryPage.answer(name, () => {
      throw new Error('no disk');
    });
  manager.saveSuperviseDraft('card', 'draft');
  expect([manager.getAutoLoginInfo(), manager.getSuperviseDraft('card')]).toEqual([undefined, 'draft']);
});

/*
 * Checks how long a remembered password stays in the encrypted store. It goes when the user turns
 * remembering off or changes the password, but outlasts a change that the server refuses.
 */
import { expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { resetPassword } from '../../services/session';
import { EncryptedStore } from '../../services/stores/settingsStore';
import { getLocalLoginInfo, saveLoginInfo } from './rememberedLogin';

test('a password is kept as long as its user wants that and it is the right one', async () => {
  const remember = (isPasswordRemembered: boolean) =>
    saveLoginInfo({ username: 'li', password: 'secret', isPasswordRemembered, hasAgree: true });
  // Reads the store directly, so that the entry itself is checked and not just what the login
  // functions show of it.
  const kept = () => EncryptedStore.getData('password_li');
  remember(true);
  expect(getLocalLoginInfo()).toMatchObject({ username: 'li', password: 'secret' });
  remember(false);
  expect(kept()).toBeUndefined();

  remember(true);
  // After a refused change the old password is still the right one and has to stay.
  memoryPage.answer('httpRequest', () => ({ status: 400, headers: {}, body: '{"code":21001}' }));
  await resetPassword('secret', 'another', true);
  expect(kept()).toBe('secret');
  memoryPage.answer('httpRequest', () => ({ status: 204, headers: {}, body: '' }));
  await resetPassword('secret', 'another', true);
  expect(kept()).toBeUndefined();
  // The name is still remembered, so only the password has to be typed again.
  expect(getLocalLoginInfo()).toMatchObject({ username: 'li', password: '' });
});

/*
 * Checks who gets the stored login in the portal's form. The test platform serves a script,
 * `portalScript` completes it, and `fill` runs the result against a stub of the page.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { signIn } from '../../services/session/signIn.fixture';
import { LocalStoreManager } from '../../services/stores/localStoreManager';
import { portalScript } from './portalScript';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage({ people: 10 });
  await signIn(platform.accounts[0]);
});
afterAll(() => platform.close());

/** The content of the portal's form after the script has run. */
async function fill(href = 'http://portal.test/') {
  const script = await portalScript({ uri: 'http://portal.test', script: `${platform.addresses.apps}/portal/script` });
  if (!script) return 'not run';
  const form = { username: { value: '' }, password: { value: '' }, submit() {} };
  // The parameters hide the real `document` and `location`. Any selector finds the one form, and
  // `href` decides whether the check at the script's start throws.
  new Function('document', 'location', script)({ querySelector: () => form }, { href, search: '' });
  return [form.username.value, form.password.value];
}

test('the portal gets the remembered login of its user, letter for letter, and nobody else gets it', async () => {
  const [{ login }, colleague] = platform.accounts;
  // Holds what could end a string or a script early, and `$&`, which `replace` would expand in a
  // plain replacement text.
  const password = `a'b"c\`d\\e$&f</script>\u2028`;
  for (const name of [login, colleague.login]) LocalStoreManager.saveRememberedPassword(name, password);
  expect(await fill()).toBe('not run');
  // The colleague has a stored password too, but the name isn't the code, phone or mail of whoever
  // is signed in.
  localStorage.setItem('username', colleague.login);
  expect(await fill()).toBe('not run');
  localStorage.setItem('username', login);
  expect(await fill()).toEqual([login, password]);
  await expect(fill('http://evil.test/')).rejects.toThrow('the portal has gone');
});

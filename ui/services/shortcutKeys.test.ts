import { beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { setMyLocalTenantConfig } from './session';
import { setSession } from './session/state';
import { ShortcutKeyManager as manager, shortcutOf } from './shortcutKeys';

/** `key`: the letter or digit on the pressed key, whatever the keyboard's layout makes of it. */
const press = (key: string, ...held: string[]) =>
  shortcutOf({
    keyCode: key.charCodeAt(0),
    metaKey: held.includes('meta'),
    ctrlKey: held.includes('ctrl'),
    altKey: held.includes('alt'),
    shiftKey: held.includes('shift'),
  });

beforeEach(() => {
  setSession({ profile: { id: 7 }, currentEnterprise: '12' });
  memoryPage.sent.length = 0;
});

test('a shortcut is what was pressed, and is the default again when it is set back to it', () => {
  expect(press('A', 'shift', 'ctrl').value).toBe(manager.getScreenshotShortcutKey().value);
  expect([press('1', 'ctrl', 'alt').value, press('\t', 'ctrl').value, press('K', 'meta').value]).toEqual([
    'Ctrl+Alt+1',
    'Ctrl',
    'k',
  ]);
  manager.setGlobalSearchShortcutKey(press('K', 'ctrl'));
  expect(manager.getIsShortcutKeyResetDefault()).toBe(false);
  manager.setGlobalSearchShortcutKey(press('F', 'ctrl'));
  expect(manager.getIsShortcutKeyResetDefault()).toBe(true);
});

test('the page waits for the store once, however many keys are pressed', () => {
  setSession({ currentEnterprise: '13' });
  for (let press = 0; press < 9; press++) manager.getGlobalSearchShortcutKey();
  expect(memoryPage.sent.map(({ name }) => name)).toEqual(['getSetting']);
});

test('the keys that work everywhere are registered anew with each change, and taken back with a reset', () => {
  void manager.setShowOrHideWindowShortcutKey(press('Q', 'ctrl', 'alt'));
  manager.resetShortcutKeysDefault();
  expect(memoryPage.sent.filter(({ name }) => name === 'registerShortcut').map(({ data }) => data)).toEqual([
    { type: 'showOrHideWindow', shortcutKey: 'Ctrl+Alt+q' },
    { type: 'showOrHideWindow', shortcutKey: '' },
    { type: 'screenshot', shortcutKey: 'Ctrl+Shift+a' },
  ]);
});

test('keys that people write with stay theirs, even if an earlier version has stored them', () => {
  manager.setGlobalSearchShortcutKey(press('A', 'shift'));
  expect(manager.getGlobalSearchShortcutKey().value).toBe('Ctrl+f');
  const registered = (key: string, ...held: string[]) => {
    void manager.setScreenshotShortcutKey(press(key, ...held));
    return (memoryPage.sent.at(-1) as { data: { shortcutKey: string } }).data.shortcutKey;
  };
  const needed = [registered('A', 'shift'), registered('K'), ...[...'ACVXZ'].map(key => registered(key, 'ctrl'))];
  expect(new Set(needed)).toEqual(new Set(['Ctrl+Shift+a']));
  const free = [registered('C', 'alt'), registered('V', 'ctrl', 'shift'), registered('K', 'ctrl')];
  expect(free).toEqual(['Alt+c', 'Ctrl+Shift+v', 'Ctrl+k']);
});

test('where no pictures may be sent there is no key for screenshots', () => {
  setMyLocalTenantConfig('enable_image_send', 0);
  void manager.registerScreenshotShortcutKey();
  expect(memoryPage.sent.at(-1)?.data).toEqual({ type: 'screenshot', shortcutKey: '' });
});

test.each([
  ['Ctrl+f', 'Ctrl+F'],
  ['Meta+Shift+a', '⌘+Shift+A'],
  ['Ctrl+Alt+1', 'Ctrl+Alt+1'],
  ['Enter', 'Enter'],
  ['', ''],
])('%s reads %s', (value, shown) => expect(manager.getDisplayShortcutValue(value)).toBe(shown));

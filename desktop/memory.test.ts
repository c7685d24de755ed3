import { expect, test } from 'vitest';
import { MemoryDesktop } from './memory.fixture';

test('a page gets its answer, and a hidden window stays focused until it is blurred', async () => {
  const desktop = new MemoryDesktop();
  desktop.answer({ tells: {}, callsNow: {}, events: {}, calls: { platform: () => desktop.platform } } as never);
  const window = desktop.openWindow({ path: '/index.html' });
  expect(await window.page.call('platform')).toBe('linux');

  window.hide();
  expect([window.isVisible, window.isFocused]).toEqual([false, true]);
  window.blur();
  expect(window.isFocused).toBe(false);
});

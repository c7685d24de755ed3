/*
 * Checks the two shared notice lists through `Toast` and `AlertManager`, which fill and empty
 * them, while the expectations read the texts in `shown`. Fake timers stand in for the waits. The
 * lists outlive a test, so both are emptied after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AlertManager } from './alertManager';
import { arrive } from './here';
import { alerts, toasts } from './notices';
import { Toast } from './toast';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  toasts.hideAll();
  alerts.hideAll();
  vi.useRealTimers();
});

const texts = (notices: typeof toasts) => notices.shown.get().map(notice => notice.text);

test('a toast takes the place of the shown one and has its own two seconds', () => {
  Toast.show('first');
  vi.advanceTimersByTime(1500);
  Toast.showError('second');
  expect(texts(toasts)).toEqual(['second']);
  // The first toast's timer falls due 500 ms into this wait and must not take the second along,
  // which stays until 3500.
  vi.advanceTimersByTime(1999);
  expect(texts(toasts)).toEqual(['second']);
  vi.advanceTimersByTime(1);
  expect(texts(toasts)).toEqual([]);

  Toast.showLoading('working', 'job');
  vi.advanceTimersByTime(60_000);
  Toast.hideToast('another');
  expect(texts(toasts)).toEqual(['working']);
  Toast.hideToast('job');
  expect(texts(toasts)).toEqual([]);
});

test('the alert manager replaces its own alerts and leaves those of others, three at a time', () => {
  const manager = new AlertManager();
  const others = ['a', 'b'].map(text => alerts.show({ text, kind: 'info' }));
  manager.alert('slow', 'warning');
  manager.alert('kept', 'error', { timeout: 'none' });
  // `kept` replaced `slow`; had it merely been added, the limit of three would have pushed out
  // `a`.
  expect(texts(alerts)).toEqual(['a', 'b', 'kept']);
  vi.advanceTimersByTime(60_000);
  alerts.show({ text: 'newest', kind: 'info' });
  expect(texts(alerts)).toEqual(['b', 'kept', 'newest']);
  manager.closeAllAlert();
  // `a` was already pushed out by `newest`; hiding its id again changes nothing.
  alerts.hide(...others);
  expect(texts(alerts)).toEqual(['newest']);
});

test('what was said of an enterprise stays there', () => {
  new AlertManager().alert('working', 'info', { timeout: 'none' });
  Toast.showLoading('working', 'job');
  arrive();
  expect([...texts(alerts), ...texts(toasts)]).toEqual([]);
});

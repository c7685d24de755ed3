import { afterEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { serverTime } from '../../shared/serverClock';
import { exchange, get } from './http/requests';

afterEach(() => void vi.useRealTimers());

const NOON = Date.UTC(2027, 0, 2, 12);

test.each([
  ['right', 0, 0, 0],
  ['right, though the answer takes long', 0, 15_000, 0],
  ['three minutes ahead', 180_000, 300, 1300],
  ['three minutes late', -180_000, 300, 1300],
])("the servers' time is known where this machine's clock is %s", async (_, aheadMs, answerMs, toleranceMs) => {
  vi.useFakeTimers({ now: NOON + 700 + aheadMs });
  memoryPage.answer('httpRequest', () => {
    vi.advanceTimersByTime(answerMs);
    return { status: 200, headers: { date: new Date(Date.now() - aheadMs).toUTCString() }, body: '{}' };
  });
  await exchange(get('passport', '/', { as: 'anybody' }));
  expect(Math.abs(serverTime() - (Date.now() - aheadMs))).toBeLessThanOrEqual(toleranceMs);

  const before = serverTime();
  memoryPage.answer('httpRequest', () => {
    const date = new Date(before).toUTCString();
    vi.setSystemTime(Date.now() - 8 * 3600_000); // somebody puts the clock right
    return { status: 200, headers: { date }, body: '{}' };
  });
  await exchange(get('passport', '/', { as: 'anybody' }));
  expect(serverTime()).toBe(before);
  vi.setSystemTime(Date.now() + 9 * 3600_000); // an hour's sleep
  expect(serverTime()).toBe(before + 3600_000);
});

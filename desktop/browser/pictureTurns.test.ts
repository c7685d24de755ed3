import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { PictureTurns } from './pictureTurns';

/** A PNG that takes a second to draw, by its first bytes. */
const body = Buffer.from('89504e470d0a1a0a0000000d49484452000018e20000189c08060000009aab8dc4', 'hex');

test('a few pictures are fetched at a time, also when some fail', async () => {
  const turns = new PictureTurns();
  let [running, most, ended] = [0, 0, 0];
  const fetch = async () => {
    most = Math.max(most, ++running);
    await sleep(5);
    running--;
    if (++ended % 2) throw new Error('no picture');
    return {};
  };
  await Promise.allSettled(Array.from({ length: 20 }, () => turns.take(fetch)));
  expect([most, ended]).toEqual([6, 20]);
});

test('a page has time for its user between two large pictures', async () => {
  const turns = new PictureTurns();
  const since = performance.now();
  const times = Array.from({ length: 2 }, () =>
    turns.take(async () => ({ body })).then(() => performance.now() - since),
  );
  const [first = 0, second = 0] = await Promise.all(times);
  expect(first).toBeLessThan(500);
  expect(second).toBeGreaterThan(1400);
});

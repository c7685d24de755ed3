import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { PictureTurns } from './pictureTurns';

/** The first bytes of a PNG with as many rows as columns. */
function png(size: number) {
  const body = Buffer.from('89504e470d0a1a0a0000000d49484452000000000000000008060000009aab8dc4', 'hex');
  for (const at of [16, 20]) body.writeUInt32BE(size, at);
  return { body };
}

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

test.each([
  ['between two large pictures', 2, 6324, 1400, 2500],
  ['without keeping fifty screenshots back', 50, 1440, 0, 500],
])('a page has time for its user %s', async (_, count, size, least, most) => {
  const turns = new PictureTurns();
  const since = performance.now();
  const take = () => turns.take(async () => png(size)).then(() => performance.now() - since);
  const times = await Promise.all(Array.from({ length: count }, take));
  expect(times[0]).toBeLessThan(500);
  expect(times.at(-1)).toBeGreaterThan(least);
  expect(times.at(-1)).toBeLessThan(most);
});

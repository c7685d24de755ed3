import { expect, test } from 'vitest';
import { readAll } from './readAll';

test('what has no end fails at the limit', async () => {
  async function* endless() {
    for (;;) yield Buffer.from('x'.repeat(10));
  }
  await expect(readAll(endless(), 1000)).rejects.toThrow('more than 1000 bytes');
});

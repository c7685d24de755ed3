import { execFileSync } from 'node:child_process';
import { createHash, verify } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Platform, startPlatform } from '.';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatform({ people: 10 });
});
afterAll(() => platform.close());

/** What a client checks about a release before it installs it. */
async function examine() {
  const feed = `${platform.addresses.updates}/${process.platform}_${process.arch}`;
  const { signed, signatures } = await (await fetch(`${feed}/lastest.json`)).json();
  const [text, signature] = [Buffer.from(JSON.stringify(signed)), Buffer.from(signatures[0], 'base64')];
  const [{ file, size, sha256 }] = signed.archives;
  const reply = await fetch(`${feed}/${file}`);
  const archive = Buffer.from(await reply.arrayBuffer());
  return {
    isSigned: verify(null, text, platform.releaseKey, signature),
    isThere: reply.ok,
    isWhole: archive.length === size,
    isSame: createHash('sha256').update(archive).digest('hex') === sha256,
    archive,
  };
}

test('a release is signed and holds its files, unless it is to have a flaw', async () => {
  await platform.control.publishRelease({ version: '3.6.0', files: { 'main.js': 'run()' }, isRequired: true });
  const { archive, ...state } = await examine();
  expect(state).toEqual({ isSigned: true, isThere: true, isWhole: true, isSame: true });
  const unpacked = execFileSync('tar', ['-xJO', 'tessaly/versions/3.6.0/main.js'], { input: archive });
  expect(String(unpacked)).toBe('run()');
  for (const [flaw, wrong] of [
    ['foreign', { isSigned: false, isSame: true }],
    ['changed', { isSigned: true, isWhole: true, isSame: false }],
    ['shortened', { isSigned: true, isWhole: false, isSame: false }],
    ['gone', { isSigned: true, isThere: false }],
  ] as const) {
    await platform.control.publishRelease({ version: '3.6.1', flaw });
    expect(await examine()).toMatchObject(wrong);
  }
});

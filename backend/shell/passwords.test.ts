import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto';
import { expect, test } from 'vitest';
import { encryptRSA } from './passwords';

test('passwords are encrypted as UTF-8, up to the last byte that fits the key, in whichever form the key is', () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 512 });
  const open = (encrypted = '') => {
    const padded = privateDecrypt(
      { key: privateKey, padding: constants.RSA_NO_PADDING },
      Buffer.from(encrypted, 'base64'),
    );
    return padded.subarray(padded.indexOf(0, 2) + 1).toString();
  };
  for (const type of ['spki', 'pkcs1'] as const) {
    const key = publicKey.export({ type, format: 'pem' }).toString();
    for (const text of ['Passw0rd😀', '密'.repeat(17), 'x'.repeat(53)])
      expect(open(encryptRSA({ text, key }))).toBe(text);
    for (const text of ['密'.repeat(18), 'x'.repeat(54)]) expect(encryptRSA({ text, key })).toBeUndefined();
  }
  expect(encryptRSA({ text: 'x', key: 'no key' })).toBeUndefined();
});

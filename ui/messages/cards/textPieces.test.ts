import { expect, test } from 'vitest';
import { workedMs } from '../../../testing/work';
import { textPieces, webAddress } from './textPieces';

/** All pieces except plain text: mentions by their key, links by the address that they open. */
const found = (text: string, keys: string[] = []) =>
  textPieces(text, keys)
    .flat()
    .flatMap(piece => {
      if (piece.kind === 'text') return [];
      return piece.kind === 'link' ? `${piece.text} → ${piece.url}` : piece.text;
    });

test.each<[string, string[], string[]?]>([
  ['@10 and @100 at 10:30, @10', ['@10', '@100', '@10'], ['10', '100']],
  ['[微笑][OK] but [ok]', ['[微笑]', '[OK]']],
  ['见https://a.cn/x?y=1#z。', ['https://a.cn/x?y=1#z → https://a.cn/x?y=1#z']],
  [
    '(http://a.cn/b+c~d) a.cn, a.cn',
    ['http://a.cn/b+c~d', 'a.cn', 'a.cn'].map(link => `${link} → ${webAddress(link)}`),
  ],
  ['10.0.0.1:80 is no 3.14', ['10.0.0.1:80 → http://10.0.0.1:80']],
  ['file:///etc/passwd javascript:alert(1)', []],
])('%s', (text, pieces, keys) => {
  expect(found(text, keys)).toEqual(pieces);
  expect(
    textPieces(text, keys)
      .flat()
      .map(piece => piece.text)
      .join(''),
  ).toBe(text);
});

test.each([
  ['a.cn', 'http://a.cn'],
  ['localhost:8080/x', 'http://localhost:8080/x'],
  ['HTTPS://a.cn', 'HTTPS://a.cn'],
  ['javascript:alert(1)//http://a.cn', undefined],
  ['file:///http', undefined],
  ['mailto:a@b.cn', undefined],
])('%s opens %s', (link, address) => expect(webAddress(link)).toBe(address));

const keys = Array.from({ length: 3750 }, (_, index) => `${1000 + index}`);
test.each<[string, string, number, string[]?]>([
  ['every line and link of a report', 'see a.cn\n'.repeat(500), 500],
  ['no link of a list that never ends', 'a.cn\n'.repeat(5000), 0],
  ['all names in a long list of them', keys.map(key => `@${key}`).join('\n'), 3750, keys],
  ['no name that is there for nothing else', '@1 '.repeat(60_000), 0, ['1']],
])('a text shows %s', (_, text, count, keys) => {
  const started = workedMs();
  expect(found(text, keys)).toHaveLength(count);
  expect(workedMs() - started).toBeLessThan(500);
});

test('a list that never ends is only split between its lines', () => {
  const parts = textPieces('see you there\n'.repeat(5000)).map(part => part.map(({ text }) => text).join(''));
  expect(parts.filter(part => !part.endsWith('there\n'))).toEqual([]);
});

test('a long text costs no more than its length, whatever somebody writes', () => {
  const started = workedMs();
  for (const part of ['a', '1.', 'a.', '..a', 'http://', 'http://a~', '[', '@1'])
    expect(() => textPieces(part.repeat(100_000 / part.length), ['10'])).not.toThrow();
  expect(workedMs() - started).toBeLessThan(2000);
});

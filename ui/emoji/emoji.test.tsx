import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { workedMs } from '../../testing/work';
import { Emoji, emojiImages, emojiNameMap, highlightText } from '.';

/** Writes the pieces as one text: *keyword*, <emoji>. */
const shown = (...request: Parameters<typeof highlightText>) =>
  highlightText(...request)
    .map(({ text, kind }) => (kind === 'keyword' ? `*${text}*` : kind === 'emoji' ? `<${text}>` : text))
    .join('');

test.each([
  ['hello', {}, 'hello'],
  ['hello', { keyword: '' }, 'hello'],
  [undefined, { keyword: 'a' }, ''],
  [42 as never, { keyword: '4' }, '*4*2'], // no text: another program may have written the message
  // each written form once, or all of them
  ['xxABxxab ab', { keyword: 'ab' }, 'xx*AB*xx*ab* ab'],
  ['abcabc', { keyword: 'abc', onlyFirst: false }, '*abc**abc*'],
  // taken literally
  ['x A+B y', { keyword: 'a+b' }, 'x *A+B* y'],
  ['axb (1) \\ $& [x]', { keyword: 'a.b' }, 'axb (1) \\ $& [x]'],
  ['axb (1) \\ $& [x]', { keyword: '( \\ $& [x', keywordSeparator: ' ' }, 'axb *(*1) *\\* *$&* *[x*]'],
  // word by word, the first of the list before the longest
  ['Zhang Wu, San', { keyword: ' zhang  san ', keywordSeparator: ' ' }, '*Zhang* Wu, *San*'],
  ['Zhang Wu, San', { keyword: 'zhang san' }, 'Zhang Wu, San'],
  ['abcd', { keyword: 'ab abc', keywordSeparator: ' ' }, '*ab*cd'],
  ['a b', { keyword: '  ', keywordSeparator: ' ' }, 'a b'],
  // emojis
  ['hi[微笑]', { renderEmoji: true }, 'hi<[微笑]>'],
  ['[玫瑰凋谢][ok][ 微笑][OK][x]', { renderEmoji: true }, '<[玫瑰凋谢]>[ok][ 微笑]<[OK]>[x]'],
  ['hi[微笑]', { keyword: '微笑' }, 'hi[*微笑*]'],
  ['ab[微笑] ab cd', { renderEmoji: true, keyword: 'ab cd', keywordSeparator: ' ' }, '*ab*<[微笑]> ab *cd*'],
  ['ab ab[微笑] ab cd', { renderEmoji: true, keyword: 'ab cd', keywordSeparator: ' ' }, '*ab* ab<[微笑]> ab cd'],
])('%s with %o is %s', (text, options, result) => expect(shown(text, options)).toBe(result));

test('long and hostile texts take milliseconds', () => {
  const length = 100_000;
  const long = 'a'.repeat(length);
  const start = workedMs();
  expect(highlightText(long, { keyword: 'a' })).toHaveLength(2);
  expect(highlightText('['.repeat(length), { keyword: '[', renderEmoji: true })).toHaveLength(2);
  expect(highlightText(`${long}b`, { keyword: long })).toHaveLength(1);
  expect(highlightText(long, { keyword: 'aaab '.repeat(1000), keywordSeparator: ' ' })).toHaveLength(1);
  expect(workedMs() - start).toBeLessThan(500);
});

test('every emoji has a picture of its own, and its code as text', () => {
  expect(emojiNameMap.size).toBe(49);
  expect(new Set(Object.values(emojiImages)).size).toBe(49);
  const { container } = render(<Emoji code="[666]" size="card" />);
  const picture = container.querySelector('img');
  expect(picture).toMatchObject({ alt: '[666]', className: 'emoji emoji-card emoji-liuliuliu' });
  expect(picture?.src).toBe(emojiImages.liuliuliu);
});

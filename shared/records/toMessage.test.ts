import { expect, test } from 'vitest';
import { toMessage } from '.';

const said = { id: 'm', type: 'text/plain', channel: 'c', creationDate: 0, content: {} };

test.each<[unknown, string]>([
  ['hi', 'hi'],
  [null, ''],
  [42, '42'],
  [{ a: 1 }, '{"a":1}'],
])('a peer may write %j, and it is a text here', (text, words) => {
  const { content } = toMessage({ ...said, content: { text, name: text } } as never, 7);
  expect(content).toEqual({ text: words, name: words });
});

test('a program’s name doesn’t end like that of a document', () => {
  const { content } = toMessage({ ...said, content: { name: 'contract\u202excod.exe' } } as never, 7);
  expect(content.name).toBe('contractxcod.exe');
});

test('people who are mentioned or alone may read it are known by texts', () => {
  const content = { text: '@1', mentions: { 1: 8 }, whispers: [8] };
  expect(toMessage({ ...said, content } as never, 7).content).toEqual({
    text: '@1',
    mentions: { 1: '8' },
    whispers: ['8'],
  });
});

test.each([undefined, null, 'hi'])('a message that says %j is a message, though nobody knows of what type', content => {
  expect(toMessage({ ...said, content } as never, 7)).toMatchObject({ id: 'm', type: '', content: {} });
});

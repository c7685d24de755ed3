import { expect, test } from 'vitest';
import { read, saidMessages, toMessage } from '.';

const said = { id: 'm', type: 'text/plain', channel: 'c', creationDate: 0, content: {} };

test.each<[unknown, string?]>([
  ['hi', 'hi'],
  [null, undefined],
  [42, '42'],
  [{ a: 1 }, '{"a":1}'],
])('a peer may write %j, and it is a text here', (text, words) => {
  const { content } = toMessage({ ...said, content: { text, name: text } } as never, 7);
  expect(content).toEqual({ text: words, name: words });
});

const noDates = [undefined, null, '', 'soon', {}, 0, '0001-01-01T00:00:00Z'];
test.each(noDates)('a message that is dated %j comes now, and stands with its neighbour in a history', creationDate => {
  expect(Math.abs(toMessage({ ...said, creationDate }, 7).creationDate - Date.now())).toBeLessThan(5000);
  const dates = (...all: unknown[]) =>
    read(
      saidMessages,
      all.map(creationDate => ({ ...said, creationDate })),
    ).map(one => one.creationDate);
  expect(dates(creationDate, 9, creationDate, creationDate, 5, 7)).toEqual([9, 9, 9, 9, 5, 7]);
  expect(Math.abs(dates(creationDate)[0] - Date.now())).toBeLessThan(5000);
});

test('a program’s name doesn’t end like that of a document', () => {
  const { content } = toMessage({ ...said, content: { name: 'contract\u202excod.exe' } } as never, 7);
  expect(content.name).toBe('contractxcod.exe');
});

test('people who are mentioned or alone may read it are known by texts', () => {
  const content = { text: '@1', mentions: { 1: 8, 2: null }, whispers: [8] };
  expect(toMessage({ ...said, content } as never, 7).content).toEqual({
    text: '@1',
    mentions: { 1: '8' },
    whispers: ['8'],
  });
});

test.each([undefined, null, 'hi'])('a message that says %j is a message, though nobody knows of what type', content => {
  expect(toMessage({ ...said, content } as never, 7)).toMatchObject({ id: 'm', type: '', content: {} });
});

const raw = { media: '/2019-05/old.png|1556', width: 80, height: 60 };
const longPath = `/${'%E9%A2%84'.repeat(200)}.pdf`;
test.each<[string, object, string, object]>([
  ['res_image', { fileName: 'old.png' }, 'media/image', { name: 'old.png' }],
  ['media/image', { raw }, 'media/image', { name: 'old.png', raw }],
  ['media/image', { name: 'a', raw: { ...raw, height: 'x' } }, 'media/image', { raw: { width: 0, height: 0 } }],
  ['file/regular-file', { media: '/2019-05/plan.pdf|1556' }, 'file/regular-file', { name: 'plan.pdf', size: 0 }],
  ['file/regular-file', { name: 'a', media: longPath }, 'file/regular-file', { media: longPath }],
  ['media/image', { name: ' ', fileName: 'old.png' }, 'media/image', { name: 'old.png' }],
  ['media/voice', { media: '/a', duration: 'x' }, 'media/voice', { duration: 0 }],
  ['txt_comment', { mid: 5, source: 'yes', text: 'no' }, 'comment/text-plain', { message: '5', text: 'yes' }],
  ['txt_comment', { message: 'm', source: '', text: 'yes' }, 'comment/text-plain', { message: 'm', text: 'yes' }],
  ['txt_comment', { mid: 5 }, 'comment/text-plain', { message: '5', text: '' }],
  ['extended/links', { url: 'a.test', title: null }, 'extended/links', { title: 'a.test' }],
  ['extended/links', { url: 'a.test', title: ' ' }, 'extended/links', { title: 'a.test' }],
  [
    'extended/complex-message',
    { messageList: [null, {}, { type: 'text/plain' }] },
    'extended/complex-message',
    { messageList: [{ type: 'text/plain' }] },
  ],
  ['extended/complex-message', { messageList: [null] }, '', {}],
  ['text/plain', { text: ' ' }, '', {}],
  ['media/video', { size: 1 }, '', {}],
  ['extended/new', {}, 'extended/new', {}],
])('a %s of %j can be shown', (type, content, shownType, whole) => {
  expect(toMessage({ ...said, type, content } as never, 7)).toMatchObject({ type: shownType, content: whole });
});

/*
 * Checks the helpers for dates, files, members, mentions, texts and the use windows of apps,
 * mostly with tables that pair an input with the result it must give. The two tests on mentions
 * freeze the clock, because a mention's key is made from the present time. Dates are given in
 * local time, as the helpers read them. One test measures work instead of results, so that a
 * change to a pattern can't make long texts slow unnoticed.
 */
import { expect, test, vi } from 'vitest';
import type { LightApplicationRow, Message } from '../../../shared/records';
import { workedMs } from '../../../testing/work';
import { dateInterval, formatDate } from './dates';
import {
  classifyFileType,
  fileComparator,
  fileKindLabel,
  filterImageMessages,
  getFileCategory,
  getFileShowName,
  isAudioFile,
  isImageFile,
  transferFileSize,
} from './files';
import { dataLetterSort, getSearchGroupMembers } from './members';
import { extractTxtMsg } from './mentions';
import { outgoingOf, piecesOf, plainText } from './pieces';
import { checkUrl, formatPhoneNumber, stripMarkdown } from './text';
import { checkInProtectiveNetRange } from './usageWindow';

test('dates', () => {
  const time = new Date(2024, 2, 5, 9, 7, 4, 45);
  // A run is padded to two places at most, and a single letter not at all, so 45 ms are "45". The
  // pattern for "S" takes one letter only, which is why "SSS" leaves two of them standing.
  const patterns = {
    'yyyy-MM-dd HH:mm:ss': '2024-03-05 09:07:04',
    yyyyMMddHHmmssS: '2024030509070445',
    'M/d': '3/5',
    yy: '24',
    q: '1',
    'HH:mm:ss.SSS': '09:07:04.45SS',
  };
  for (const [pattern, text] of Object.entries(patterns)) expect(formatDate(time, pattern)).toBe(text);

  // Calendar days count before hours do: midnight on the 4th is 33 hours back and still
  // "Yesterday", while one minute earlier is "Week". The 29 days of the last case are beyond the
  // seven that "Week" covers.
  const ages = [
    [new Date(2024, 2, 5, 0, 1), 'Today'],
    [new Date(2024, 2, 4, 23, 59), 'Yesterday'],
    [new Date(2024, 2, 4, 0, 0), 'Yesterday'],
    [new Date(2024, 2, 3, 23, 59), 'Week'],
    [new Date(2024, 1, 5, 9, 7), 'Long'],
  ] as const;
  for (const [date, interval] of ages) expect(dateInterval(time, date)).toBe(interval);
});

test('files', () => {
  // A unit changes only above 1024, so 1024 itself stays in bytes. "G" is the last unit, and
  // larger sizes just get a larger number.
  const sizes: [number | string | undefined, string][] = [
    [1024, '1024.00B'],
    [1025, '1.00K'],
    ['1536', '1.50K'],
    [5 * 1024 ** 4, '5120.00G'],
    [undefined, 'NaN'],
  ];
  for (const [bytes, text] of sizes) expect(transferFileSize(bytes)).toBe(text);

  // A name without a point counts as its own extension: "jpg" gets the label "Photos" and "mp3" is
  // audio. Pictures do need the point, so "jpg" has no picture icon. "constructor" would find an
  // inherited member if the groups were looked up in a plain object instead of a map.
  const names: [string, kind: string, icon: string, audio: boolean, picture: boolean][] = [
    ['film.MP4', 'Unknown', 'Videos', false, false],
    ['server.LOG', 'Plain Text', 'unknown', false, false],
    ['a.b.JPEG', 'Photos', 'Photos', false, true],
    ['photo', 'Unknown', 'unknown', false, false],
    ['jpg', 'Photos', 'unknown', false, false],
    ['mp3', 'Unknown', 'Audios', true, false],
    ['plan.pdf', 'PDF', 'PDF', false, false],
    ['constructor', 'Unknown', 'unknown', false, false],
  ];
  for (const [name, ...kinds] of names)
    expect([fileKindLabel(name), getFileCategory(name), isAudioFile(name), isImageFile(name)]).toEqual(kinds);

  // The name decides first for pictures and audio, so "voice.ogg" is audio although its category
  // says "Videos". After that a named category beats the extension, and "Archived" accepts only
  // zip and rar.
  const sent: [name: string, category: string, kind: string][] = [
    ['voice.ogg', 'Videos', 'Audios'],
    ['plan', 'Microsoft Word', 'Word'],
    ['slides.pdf', 'Microsoft PPT', 'ppt'],
    ['old.rar', 'Archived', 'RAR'],
    ['old.7z', 'Archived', 'unknown'],
    ['old.pdf', 'Archived', 'unknown'],
    ['scan', 'Photos', 'Photos'],
  ];
  for (const [name, category, kind] of sent) expect(getFileCategory(name, category)).toBe(kind);

  // With a width of 20, the tail "e.docx" takes 6 and the dots 3, which leaves 11 for
  // "a-very-long". In the Chinese name the tail takes 7, and the 10 left hold five characters.
  // U+202E reverses the text behind it, so "xcod.exe" would be read as "exe.docx"; it must be gone
  // from the result.
  const shown: [string | undefined, string | null][] = [
    ['short.txt', 'short.txt'],
    ['a-very-long-report-name.docx', 'a-very-long...e.docx'],
    ['关于年度预算的详细说明文件.docx', '关于年度预...件.docx'],
    ['an endless name without a point', 'an endless na...oint'],
    ['contract\u202excod.exe', 'contractxcod.exe'],
    [undefined, null],
  ];
  for (const [name, text] of shown) expect(getFileShowName(name)).toBe(text);
});

test('cloud-drive entries get their kind and keep folders on top in both directions', () => {
  const folder = { type: 'directory', name: 'b', size: 0 };
  // Photoshop files are known by the last part of the name, and without a point that is the whole
  // name.
  const small = { type: 'file', name: 'psd', size: '9', format: 'application/octet-stream' };
  const large = { type: 'file', name: 'a', size: 10, format: 'application/vnd.ms-excel' };
  expect([large, folder, small].sort(fileComparator('size'))).toEqual([folder, small, large]);
  expect([small, folder, large].sort(fileComparator('size', false))).toEqual([folder, large, small]);
  const named = (...names: string[]) => names.map(name => ({ name }));
  // Sorted by sound, 表 (biao) comes before 周 (zhou), and 9 before 10 because digits are compared
  // as numbers.
  expect(named('周报', '表 10', '表 9').sort(fileComparator('name'))).toEqual(named('表 9', '表 10', '周报'));
  expect(classifyFileType(folder, 'type')).toMatchObject({ type1: 'folder', size: 111 });
  expect([small, large].map(file => classifyFileType(file, 'format').type1)).toEqual(['psd', 'excel']);
});

test('mentions become keys, whatever stands in a name', () => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  const text =
    '[@#Li(Sales)#](ravo-contact://7) [@ [@#全部成员#](ravo-contact://10)! [@#Wu#](ravo-contact://8) [@x](y)';
  // The first key is the frozen time less the start day: 1,700,000,000,000 - 1,515,513,600,000.
  // Each mention adds 1000 by its position, so that keys made in the same millisecond differ.
  // Everybody keeps the fixed key 10 but still takes position 1, hence the 2000 on the last key.
  // The lone "[@" stays text, since no name may contain it.
  expect(extractTxtMsg(text)).toEqual({
    type: 'text/plain',
    text: '@184486400000  [@ @10 ! @184486402000  [@x](y)',
    mentions: { 184486400000: '7', 10: 'EVERYBODY', 184486402000: '8' },
  });
  vi.useRealTimers();
});

test('what somebody writes is sent piece by piece', () => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  const pieces = piecesOf(
    'Hi [微笑][@#Li (HR)#](ravo-contact://7)[x][@#All#](ravo-contact://10)\n[@#Wu#](ravo-contact://8)',
  );
  expect(pieces).toEqual([
    { type: 'text', text: 'Hi ' },
    { type: 'emoji', name: '微笑' },
    { type: 'mention', id: '7', name: 'Li (HR)' },
    { type: 'text', text: '[x]' },
    { type: 'mention', id: '10', name: 'All' },
    { type: 'text', text: '\n' },
    { type: 'mention', id: '8', name: 'Wu' },
  ]);
  expect(plainText(pieces)).toBe('Hi [微笑]@Li (HR) [x]@All \n@Wu ');

  const picture = { type: 'picture', source: 'file:///a.png' } as const;
  // Pictures cut the text into separate messages. The blank text before the first picture is
  // dropped, and each text collects its own mentions, so positions start again at 0 after a
  // picture.
  expect(outgoingOf([...piecesOf(' \n'), picture, ...pieces, picture, ...piecesOf('ok')])).toEqual([
    { picture: 'file:///a.png' },
    {
      text: 'Hi [微笑]@184486400000 [x]@10 \n@184486402000 ',
      mentions: { 184486400000: '7', 10: 'EVERYBODY', 184486402000: '8' },
    },
    { picture: 'file:///a.png' },
    { text: 'ok', mentions: {} },
  ]);
  vi.useRealTimers();
});

test('members are found by what was typed, and grouped by letter', () => {
  // The entry with id 10 stands for everybody and is never found, though its name contains "(".
  // The search heeds case: "an" misses "Ann" and finds her by `pinyin`.
  const members = [
    { id: 10, name: 'all (' },
    { id: 1, name: 'Ann', pinyin: 'ann' },
    null,
    { id: 2, display: 'Bo (HR)' },
  ];
  expect(getSearchGroupMembers(members, '(')).toEqual([members[3]]);
  expect(getSearchGroupMembers(members, 'an')).toEqual([members[1]]);

  const people = ['bo', '张三', 'Ann', 'ß', '7up', 'Ben', ''].map(name => ({ name }));
  // Within a letter the order of the input stays, so "bo" comes before "Ben"; lists that need
  // sorted names must be sorted beforehand.
  expect(dataLetterSort(people, 'name').map(({ letter, list }) => [letter, ...list.map(one => one.name)])).toEqual([
    ['A', 'Ann'],
    ['B', 'bo', 'Ben'],
    ['#', '张三', 'ß', '7up', ''],
  ]);
  expect(dataLetterSort([{ name: 'Ann' }], 'name').at(-1)).toEqual({ letter: '#', list: [] });
  expect(dataLetterSort([], 'name')).toEqual([]);
});

test('pictures are told from other messages', () => {
  const messages = ['text/plain', 'media/image'].map(type => ({ type }) as Message);
  expect([filterImageMessages([null, ...messages]), filterImageMessages()]).toEqual([[messages[1]], []]);
});

test('addresses, Markdown and phone numbers', () => {
  const addresses = ['example.com', 'HTTPS://a-b.example.com:80/x?y', 'example.com#top'];
  // Each breaks one rule: no point, a double or leading hyphen, another scheme, words after a
  // blank, an ending of more than six letters.
  const others = ['example', 'a--b.com', '-a.com', 'ftp://example.com', 'example.com and more', 'example.toolongs'];
  expect(addresses.filter(checkUrl)).toEqual(addresses);
  expect(others.filter(checkUrl)).toEqual([]);

  // The link's address has parentheses of its own, and the last "<" opens no tag, so it must
  // survive.
  const markdown =
    '# Plan\n\n\n\n1. **one**\n - [site](http://a.b/c_(d)) and `code`\n```js\nlet a\n```\n<b onclick="x">bold</b> 2 < 3';
  expect(stripMarkdown(markdown)).toBe('Plan\n\none\nsite and code\n\nbold 2 < 3');

  expect([formatPhoneNumber('13812345678'), formatPhoneNumber('12345'), formatPhoneNumber(null)]).toEqual([
    '138****5678',
    '12345',
    null,
  ]);
});

test('hostile texts of 100 KB cost milliseconds', () => {
  const parts = [
    '[',
    '[a](',
    '[@',
    '<',
    '<a',
    '`',
    '```',
    '(',
    ' ',
    '\n',
    '1',
    'a-',
    'a.',
    '[@#a#](ravo-contact://',
    '- ',
  ];
  for (const part of parts) {
    // `repeat` rounds a broken count down, so the length is only about 100,000.
    const text = part.repeat(100_000 / part.length);
    const start = workedMs();
    // The "!" lets a pattern that ran through all the parts fail at the very end, where going back
    // could cost the square of the length. The 200 ms are for all four functions together.
    for (const run of [stripMarkdown, checkUrl, piecesOf, getFileShowName]) run(`${text}!`);
    expect(workedMs() - start, part).toBeLessThan(200);
  }
});

test('the window of use of an app counts in local time', () => {
  const app = {
    id: '1',
    app_use_state: 1,
    app_use_day_start: '2024-03-05',
    app_use_day_end: '2024-03-07',
    app_use_tip_hans: '提示',
  };
  const day = { app_use_time_start: '08:00', app_use_time_end: '18:00' };
  const night = { app_use_time_start: '22:00', app_use_time_end: '06:00' };
  // Both ends of a window belong to it. By night, the 5th at 05:00 is too early, as the first
  // night begins that evening, and the last one ends on the morning of the 7th. With
  // `app_use_state_const` 1 the days form one stretch, so 03:00 on the 6th is inside; without
  // times it covers whole days.
  const cases: [Partial<LightApplicationRow>, inside: string[], outside: string[]][] = [
    [day, ['5 08:00', '6 12:00', '7 18:00'], ['4 12:00', '5 07:59', '6 18:01', '8 12:00']],
    [night, ['5 23:00', '6 05:00', '6 23:00', '7 05:00'], ['5 05:00', '6 12:00', '7 23:00', '8 05:00']],
    [{ ...day, app_use_state_const: 1 }, ['5 08:00', '6 03:00', '7 18:00'], ['5 07:59', '7 18:01']],
    [{ app_use_state_const: 1 }, ['5 00:00', '7 23:59'], ['4 23:59', '8 00:00']],
    [{ ...day, app_use_state: 0 }, [], ['6 12:00']],
    [{}, [], ['6 12:00']],
  ];
  for (const [fields, inside, outside] of cases) {
    const isInside = (time: string) => checkInProtectiveNetRange({ ...app, ...fields }, new Date(`2024-03-0${time}`));
    // Keeping only the wrong times makes a failed check name them.
    expect(inside.filter(time => !isInside(time).isInProtectiveNet)).toEqual([]);
    expect(outside.filter(time => isInside(time).isInProtectiveNet)).toEqual([]);
  }
  // The words are returned whether or not the present time lies in the window.
  expect(checkInProtectiveNetRange({ ...app, ...day }).appUseTip).toBe('提示');
});

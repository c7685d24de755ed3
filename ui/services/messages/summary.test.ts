import { act, renderHook } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { type Message, readContent } from '../../../shared/records';
import { textLookups } from '../../texts';
import { arrive } from '../here';
import { loadPeople } from '../people/people';
import { setSession } from '../session';
import { extractMessageSummary, useMessageSummary } from './summary';

const people = [
  { id: '8', name: 'Li' },
  { id: '9', name: '$& Wang' },
];
beforeAll(async () => {
  setSession({ profile: { id: 7 } });
  memoryPage.answer('dbQuery', query => {
    const { uids } = (query as { data: { uids: string[] } }).data;
    return people.filter(({ id }) => uids.includes(id));
  });
  await loadPeople(['8', '9', 'nobody']);
});
const message = (type: string, content: Message['content'], more?: Partial<Message>): Message => ({
  ...{ id: 'm', channel: 'c', creationDate: 1, from: { user: '8' }, sendState: 'msg_successful' },
  ...readContent(type, content),
  ...more,
});
const text = (text: string, more?: object) => message('text/plain', { text, ...more });
const event = (text: string, extra?: object, members?: string) =>
  message('text/system', { text, extra, members } as Message['content']);
const recalledBy = (id: string, name: string) => ({ ...text('x'), isRecalled: true, recall: { from: { id, name } } });

test.each<[string, Message | undefined]>([
  ['', undefined],
  ['hi @Li ', text('hi @7 ', { mentions: { 7: '8' } })],
  ['@All @Li @71 @$& Wang', text('@10 @7 @71 @72', { mentions: { 10: 'EVERYBODY', 7: '8', 72: '9' } })],
  ['@未知用户[nobody]!', text('@7!', { mentions: { 7: 'nobody' } })],
  ['{"a":1}', message('text/plain', { text: { a: 1 }, mentions: null } as never)],
  ['[New Message]', message('text/markdown', { text: null } as never)],
  ['[Whisper]', text('x', { whispers: ['7'] })],
  ['[Burn after reading]', text('x', { messageType: 'text/burn' })],
  ['see A and B', message('text/markdown', { text: 'see [A](http://a.test) and [B](b)' })],
  ['[Link] News', message('extended/links', { title: 'News' })],
  ['[Image]', message('media/image', { name: 'a.png' })],
  ['[Daily Report Message]', message('extended/card', { detail: '{"type":"daily"}' })],
  ['[New Message]', message('extended/card', { detail: 'no JSON' })],
  ['[New Message]', message('something/new', {})],
  ['You recalled a message', recalledBy('7', 'Me')],
  ['"Li" recalled a message', recalledBy('8', '李')],
  ['Li started a group chat and invited A，B to the group', event('GROUP_CHAT_CREATE', { members: ['A', 'B'] })],
  [
    'Li invited A to join the chat, new member can view all chat history',
    event('GROUP_MEMBER_ADD', { fromid: 8 }, 'A'),
  ],
  ['A joined chat', event('GROUP_MEMBER_JOIN', {}, 'A')],
  [
    'Li removed $& Wang，Ann from the chat',
    event(
      'GROUP_MEMBER_REMOVE',
      {
        ...{ fromName: '李', fromid: 8 },
        members: [
          { id: 9, name: '王' },
          { id: 1, name: 'Ann' },
        ],
      },
      '王，Ann',
    ),
  ],
  ['Li enabled mute mode', event('GROUP_SLIENT_ON')],
  ['', event('SOMETHING_NEW')],
])('%j', (line, message) => {
  expect(extractMessageSummary(message, textLookups['en-US'])).toBe(line);
});

test('a row says the name of somebody as soon as it is known', async () => {
  arrive();
  const { result } = renderHook(() => useMessageSummary(text('@7', { mentions: { 7: '8' } })));
  expect(result.current).toBe('@未知用户[8]');
  await act(async () => {});
  expect(result.current).toBe('@Li');
});

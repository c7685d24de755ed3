import { expect, test } from 'vitest';
import { type Message, readContent } from '../../../shared/records';
import { textLookups } from '../../texts';
import { eventLine } from './groupEvents';

const names: Record<string, string> = { 1: 'Ann', 2: 'Bo' };
const [ann, bo] = Object.entries(names).map(([id, name]) => ({ id, name }));

test.each<[string, object, string]>([
  ['GROUP_CHAT_CREATE', { fromid: '1', memberUsers: [bo] }, '“Ann”创建了群聊，并邀请“Bo”加入群聊'],
  ['GROUP_CHAT_CREATE', { fromName: 'Cy', memberUsers: [] }, '“Ann”创建了群聊'],
  ['GROUP_CHAT_DISMISS', { fromid: '1' }, '“Ann”已将群组解散'],
  [
    'GROUP_MEMBER_ADD',
    { fromid: '1', members: [bo, { id: '3', name: 'Cy' }] },
    '“Ann”邀请“Bo，Cy”加入群组，新成员入群可查看所有历史消息',
  ],
  ['GROUP_MEMBER_ADD', { fromid: 1, members: [ann] }, '“Ann”加入群组，新成员入群可查看所有历史消息'],
  [
    'GROUP_MEMBER_JOIN',
    { fromid: '2', inviter: 1 },
    '“Bo”通过扫描“Ann”分享的二维码加入群组，新成员入群可查看所有历史消息',
  ],
  ['GROUP_MEMBER_JOIN', { fromid: '2', inviter: 'gone' }, ''],
  ['GROUP_MEMBER_REMOVE', { fromid: '1', members: [] }, '“Ann”将'],
  ['GROUP_MEMBER_QUIT', { fromid: '2', fromUser: bo }, '“Bo”退出了群组'],
  ['GROUP_SLIENT_ON', {}, '“Ann”开启了全员禁言'],
  ['GROUP_SOMETHING', {}, ''],
])('%s with %o', (text, extra, line) => {
  const { content } = readContent('text/system', { text, extra });
  const message = { type: 'text/system', from: { user: '1' }, content } as Message<'text/system'>;
  const parts = eventLine(message, textLookups['zh-CN'], id => names[id]);
  expect(parts.map(part => (typeof part === 'string' ? part : part.name)).join('')).toBe(line);
});

test('an event without its details still tells what has happened', () => {
  const content = { text: 'GROUP_MEMBER_REMOVE', members: 'Bo' };
  const message = { type: 'text/system', from: { user: '1' }, content } as Message<'text/system'>;
  expect(eventLine(message, textLookups['en-US'], () => undefined)).toEqual(['Bo were removed from this chat']);
});

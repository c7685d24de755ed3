import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import type { Message } from '../../shared/records';
import { setSession } from '../services/session';
import { RootStore } from '../store';
import { Surroundings } from '../widgets/Surroundings';
import { MessageEntry } from './MessageEntry';

memoryPage.answer('dbQuery', () => []);
setSession({ profile: { id: 7 } });

function show(message: Partial<Message>, place: 'history' | 'favorite' = 'history') {
  const whole = {
    id: 'm1',
    channel: 'a',
    creationDate: 0,
    from: { user: '8' },
    sendState: 'msg_successful',
  } as Message;
  return render(
    <Provider store={RootStore}>
      <Surroundings>
        <ul>
          <MessageEntry message={{ ...whole, ...message }} place={place} />
        </ul>
      </Surroundings>
    </Provider>,
  ).container;
}

const recalled = { type: 'text/plain', isRecalled: true, recall: { from: { id: '8', name: 'Ann' } } } as const;
const joined = (fromid: string) => ({
  type: 'text/system' as const,
  content: { text: 'GROUP_MEMBER_ADD', members: 'Ann', extra: { fromid, fromName: 'Bo', members: [{ id: '8' }] } },
});

test.each<[string, Partial<Message>]>([
  ['Ann撤回了一条消息', { ...recalled, content: { text: '' } }],
  ['Ann撤回了一条群公告', { ...recalled, content: { text: '', messageType: 'text/announce' } }],
  ['Ann 加入了聊天，新成员入群可查看所有历史消息', joined('8')],
  ['Bo 邀请 Ann 加入了聊天，新成员入群可查看所有历史消息', joined('9')],
])('%s', (line, message) => expect(show(message).textContent).toBe(line));

const person = { id: '77', name: '胡欣' };
test.each<Partial<Message>>([
  { ...recalled, content: {}, recall: { from: person } },
  { type: 'text/system', content: { text: 'GROUP_MEMBER_ADD', extra: { fromid: '77', members: [person] } } },
])('people are called as in the directory', async message => {
  memoryPage.answer('dbQuery', () => [{ id: '77', name: 'Xin Hu' }]);
  show(message);
  await screen.findByText(/^Xin Hu/);
});

test('what this version doesn’t know is left to phones', () => {
  expect(show({ type: 'media/dance', content: {} }).textContent).toContain('未知消息类型');
});

test('a picture opens in a window no larger than a history needs', () => {
  const raw = { width: 200, height: 100, media: '/p', size: 1 };
  show({ type: 'media/image', content: { name: 'p.png', raw }, localPath: '/p.png' });
  fireEvent.click(screen.getByRole('button', { name: 'p.png' }));
  expect(memoryPage.sent.find(({ name }) => name === 'openWindow')?.data).toMatchObject({
    type: 'image',
    props: { windowWidth: 530, windowHeight: 600 },
  });
});

test.each([
  ['history', {}, /^消息已被撤回$/],
  ['history', { messageType: 'text/burn' }, /^$/], // its reader has recalled it by reading
  ['favorite', {}, /secret/],
] as const)('a message that is recalled while it is shown: %s %o', (place, secrecy, line) => {
  const container = show({ id: 'r1', type: 'text/plain', content: { text: 'secret', ...secrecy } }, place);
  act(() => memoryPage.emit('recalled', ['r1']));
  expect(container.textContent).toMatch(line);
});

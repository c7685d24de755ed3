import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { ChannelListItem, Message } from '../../../shared/records';
import { onPushes } from '../../services/messages';
import { setSession } from '../../services/session';
import { RootStore } from '../../store';
import { openChannel } from '../../store/chat/openChannel';
import { takePushes } from '../../store/chat/takePushes';
import { applyTheme } from '../../theme';
import { Surroundings } from '../../widgets/Surroundings';
import { ConversationKind } from '../frame/ConversationKind';
import { ChatContent } from './ChatContent';

/**
 * The number of messages in the conversation. There is one each minute; each contains its number, and every third has
 * many lines.
 */
const COUNT = 450;
const START = 1_700_000_000_000;

const make = (number: number, from = '8', more?: Partial<Message>): Message => ({
  ...{ id: `m${number}`, type: 'text/plain', channel: 'a', sendState: 'msg_successful' },
  content: { text: `${number}${number % 3 ? '' : '\nmore'.repeat(number % 20)}` },
  creationDate: START + number * 60_000,
  from: { user: from },
  ...more,
});
const stored = Array.from({ length: COUNT }, (_, number) => make(number));

/** Answers like the database, also with a delay. */
const queries: Record<string, (data: { limit: number; cursor?: string; id: string }) => unknown> = {
  findChannelMsgs: ({ limit, cursor }) => {
    const end = cursor ? stored.findIndex(({ id }) => id === cursor) : stored.length;
    return stored.slice(Math.max(0, end - limit), end);
  },
  findNextChannelMsgs: ({ id, limit }) => {
    const at = stored.findIndex(message => message.id === id) + 1;
    return stored.slice(at, at + limit);
  },
  getMsgById: ({ id }) => stored.find(message => message.id === id),
  countMsgsFrom: ({ id }) =>
    stored.slice(stored.findIndex(message => message.id === id)).filter(({ from }) => from.user !== '7').length,
};
memoryPage.answer('dbQuery', async request => {
  const { method, data } = request as { method: string; data: never };
  await new Promise(resolve => setTimeout(resolve, 20));
  return queries[method]?.(data) ?? [];
});
memoryPage.answer('queryChat', () => ({ action: { status: 200 }, body: {} }));

const page = {
  /** Adds a message, by the user if nobody else is given. Answers its number. */
  write(from = '7') {
    const message = make(stored.length, from);
    memoryPage.emit('newMessage', message);
    return stored.push(message) - 1;
  },
  recall: (number: number) =>
    memoryPage.emit('command', {
      action: {},
      request: {},
      body: {
        channel: 'a',
        from: { id: '8', name: 'Ann' },
        context: { action: 'client.chat.message.recall', params: { messageId: `m${number}` } },
      },
    }),
};
export type ConversationPage = typeof page;
Object.assign(window, { conversation: page });

applyTheme('light');
setSession({ profile: { id: 7 } });
const channel = { id: 'a', type: 'DIRECT', unreadCount: 0 } as ChannelListItem;
RootStore.dispatch({ type: 'LOAD_STORED_CHANNELS', channelList: [channel] });
RootStore.dispatch({ type: 'CHANGE_LINK', socketStatus: 'connected', socketError: 'none' });
onPushes(pushes => RootStore.dispatch(takePushes(pushes)));
void RootStore.dispatch(openChannel(channel));
createRoot(document.body).render(
  <Provider store={RootStore}>
    <Surroundings>
      <div style={{ display: 'flex', height: 600 }}>
        <ConversationKind value="DIRECT">
          <ChatContent id="a" title="A" />
        </ConversationKind>
      </div>
    </Surroundings>
  </Provider>,
);

import { memo } from 'react';
import type { Message } from '../../shared/records';
import { Master } from '../conversations';
import { useAppState } from '../store';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { cardOf } from './cards';

/** One message: drawn again when its record changes. */
export const MessageRow = memo(({ message }: { message: Message }) => {
  const Card = cardOf(message.type);
  return (
    <li id={`message_card_${message.id}`}>
      <ErrorBoundary fallback="…" subject={message}>
        <Card message={message as never} place="conversation" />
      </ErrorBoundary>
    </li>
  );
});

function Messages() {
  const messages = useAppState(state => state.chat.msgList);
  return (
    <ul style={{ flex: 1, margin: 0, padding: 16, overflow: 'auto', listStyle: 'none' }}>
      {messages.map(message => (
        <MessageRow key={message.id} message={message} />
      ))}
    </ul>
  );
}

/** Plainly, the conversations and the messages of the open one. */
export const ChatTabView = () => (
  <div style={{ display: 'flex', height: '100%' }}>
    <Master />
    <Messages />
  </div>
);

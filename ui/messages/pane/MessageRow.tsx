import { memo } from 'react';
import type { Message } from '../../../shared/records';
import { ErrorBoundary } from '../../widgets/ErrorBoundary';
import { useOwnText } from '../../widgets/ownTexts';
import { cardOf } from '../cards';
import { MessageCard } from '../frame/MessageCard';
import { rowId } from './MessagePane';
import { TimeLine } from './TimeLine';

/** A message as a conversation shows it: drawn again when its record changes. */
export const MessageRow = memo(({ message, hasTime }: { message: Message; hasTime: boolean }) => {
  const ownText = useOwnText();
  const Card = cardOf(message.type);
  const body = (
    <ErrorBoundary fallback={<div className="message-text">{ownText('messageFailed')}</div>} subject={message}>
      <Card message={message as never} place="conversation" />
    </ErrorBoundary>
  );
  return (
    <>
      {hasTime && <TimeLine time={message.creationDate} />}
      {message.type === 'text/system' ? (
        <li id={rowId(message.id)}>{body}</li>
      ) : (
        <MessageCard message={message}>{body}</MessageCard>
      )}
    </>
  );
});

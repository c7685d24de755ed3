import { memo } from 'react';
import type { Message } from '../../../shared/records';
import { usePerson } from '../../services/people';
import { useAppState } from '../../store';
import { ErrorBoundary } from '../../widgets/ErrorBoundary';
import { useOwnText } from '../../widgets/ownTexts';
import { cardOf, readCardDetail } from '../cards';
import { MessageCard } from '../frame/MessageCard';
import { useMessageMenu } from '../menu/useMessageMenu';
import { rowId } from './MessagePane';
import { RecallLine } from './RecallLine';
import { TimeLine } from './TimeLine';

/** Gone without a word: what its reader has burnt, and a task that the assistant took back. */
function useIsHidden({ type, content, from, recall, isRecalled }: Message) {
  const assistant = useAppState(({ chat }) => chat.configInfo?.SuperAssistantCode);
  const isTask = isRecalled && type === 'extended/card' && readCardDetail(content.detail)?.type === 'supervise';
  const sender = usePerson(isTask ? from.user || recall?.from.id : '');
  if (!isRecalled) return false;
  if (content.messageType === 'text/burn' && recall?.from.id !== from.user) return true;
  return Boolean(assistant && sender?.code === assistant);
}

function Whole({ message }: { message: Message }) {
  const ownText = useOwnText();
  const onMenu = useMessageMenu(message);
  const Card = cardOf(message);
  return (
    <MessageCard message={message} onMenu={onMenu}>
      <ErrorBoundary fallback={<div className="message-text">{ownText('messageFailed')}</div>} subject={message}>
        <Card message={message as never} place="conversation" />
      </ErrorBoundary>
    </MessageCard>
  );
}

/** A message as a conversation shows it: drawn again when its record changes. */
export const MessageRow = memo(({ message, hasTime }: { message: Message; hasTime: boolean }) => {
  const isHidden = useIsHidden(message);
  if (isHidden) return null;
  const isLine = message.isRecalled || message.type === 'text/system';
  const Card = cardOf(message);
  return (
    <>
      {hasTime && <TimeLine time={message.creationDate} />}
      {isLine ? (
        <li id={rowId(message.id)}>
          {message.isRecalled ? (
            <RecallLine message={message} />
          ) : (
            <Card message={message as never} place="conversation" />
          )}
        </li>
      ) : (
        <Whole message={message} />
      )}
    </>
  );
});

/*
 * Draws one message of a conversation, with the time above it where the list asks for one. An
 * unrecalled message goes straight to its card or, for system texts, to a bare list item. A
 * recalled one goes to a component of its own, so only such rows watch the store and the sender to
 * decide whether even the note is left out.
 */
import { memo } from 'react';
import type { Message } from '../../../shared/records';
import { readCardDetail } from '../../services/messages';
import { usePerson } from '../../services/people';
import { useAppState } from '../../store';
import { MessageBody } from '../cards';
import { MessageCard } from '../frame/MessageCard';
import { rowId } from './MessagePane';
import { RecallLine } from './RecallLine';
import { TimeLine } from './TimeLine';

interface MessageRowProps {
  message: Message;
  hasTime: boolean;
}

/**
 * Messages that disappear without a note: those that were deleted after reading, and tasks that the assistant has
 * withdrawn.
 */
function useIsHidden({ type, content, from, recall }: Message) {
  const assistant = useAppState(({ chat }) => chat.configInfo?.SuperAssistantCode);
  const isTask = type === 'extended/card' && readCardDetail(content.detail)?.type === 'supervise';
  const sender = usePerson(isTask ? from.user || recall?.from.id : '');
  // A burnt message that its own sender recalled still gets a note. With another recaller, or no
  // recall details, it is hidden.
  if (content.messageType === 'text/burn' && recall?.from.id !== from.user) return true;
  // Without the check for a configured assistant, an unknown sender would match it, as undefined
  // equals undefined.
  return Boolean(assistant && sender?.code === assistant);
}

function RecalledRow({ message, hasTime }: MessageRowProps) {
  // The time goes too, so a hidden message leaves no lone time line.
  if (useIsHidden(message)) return null;
  return (
    <>
      {hasTime && <TimeLine time={message.creationDate} />}
      <li id={rowId(message.id)} tabIndex={-1}>
        <RecallLine message={message} />
      </li>
    </>
  );
}

/** A message in a conversation. It is only drawn again when the message changes. */
export const MessageRow = memo(({ message, hasTime }: MessageRowProps) => {
  if (message.isRecalled) return <RecalledRow message={message} hasTime={hasTime} />;
  const body = <MessageBody message={message} place="conversation" />;
  return (
    <>
      {hasTime && <TimeLine time={message.creationDate} />}
      {message.type === 'text/system' ? (
        <li id={rowId(message.id)} tabIndex={-1}>
          {body}
        </li>
      ) : (
        <MessageCard message={message}>{body}</MessageCard>
      )}
    </>
  );
});

import { type PropsWithChildren, useContext, useId } from 'react';
import type { Message } from '../../../shared/records';
import { hasFailed, secrecyOf, useMessageSummary } from '../../services/messages';
import { useSenderName } from '../../services/people';
import { getUid } from '../../services/session';
import { useDayAndClock } from '../../services/today';
import { useAppState } from '../../store';
import { useText } from '../../texts';
import { rowId } from '../pane/MessagePane';
import { ConversationKind } from './ConversationKind';
import './MessageCard.css';
import { MessageFoot } from './MessageFoot';
import { SenderFace } from './SenderFace';
import { SendState } from './SendState';
import { Tick } from './Tick';

/** A word for the marks beside and below a message, for people who hear the window. */
const remarkOn = (message: Message) => (hasFailed(message) ? 'sendFailed' : secrecyOf(message.content));

/** What is around a message's body: sender, time, and whether it was sent and read. */
export function MessageCard({ message, children }: PropsWithChildren<{ message: Message }>) {
  const { id, from, creationDate } = message;
  const isOwn = from.user === getUid();
  const name = useSenderName(from);
  const part = useId();
  const time = useDayAndClock(creationDate);
  const kind = useContext(ConversationKind);
  const isNamed = !isOwn && (kind === 'GROUP' || kind === 'service');
  const isSelecting = useAppState(({ chat }) => chat.isSelecting) ?? false;
  const text = useText();
  const remark = remarkOn(message);
  // While messages are being selected, the row's content is inert and can't be used as a label. So the row and its
  // check box get a text.
  const summary = useMessageSummary(isSelecting ? message : undefined);
  const label = isSelecting ? `${name} ${summary} ${time}` : undefined;
  const parts = ['who', 'how', 'what', 'when'].map(one => part + one).join(' ');
  return (
    <li
      id={rowId(id)}
      className={`message ${isOwn ? 'message-own' : ''}`}
      tabIndex={-1}
      aria-label={label}
      aria-labelledby={label ? undefined : parts}
    >
      {label && <Tick message={message} label={label} />}
      <div className="message-whole" inert={isSelecting}>
        <SenderFace from={from} isOwn={isOwn} />
        <span id={`${part}who`} className={`message-name ${isNamed ? '' : 'for-readers'}`}>
          {name}
        </span>
        {remark && (
          <span id={`${part}how`} className="for-readers">
            {text(remark)}
          </span>
        )}
        <div className="message-line">
          <div id={`${part}what`} className="message-body">
            {children}
          </div>
          {isOwn && <SendState message={message} />}
        </div>
        <div className="message-foot">
          <MessageFoot message={message} />
        </div>
        <time id={`${part}when`} className="for-readers">
          {time}
        </time>
      </div>
    </li>
  );
}

import { type PropsWithChildren, useContext, useId } from 'react';
import type { Message } from '../../../shared/records';
import { useSender, useSenderName } from '../../services/people';
import { getUid } from '../../services/session/identity';
import { dayAndClock } from '../../services/utils/dates';
import { useAppState } from '../../store';
import { useLocale } from '../../texts';
import { rowId } from '../pane/MessagePane';
import { ConversationKind } from './ConversationKind';
import './MessageCard.css';
import { MessageFoot } from './MessageFoot';
import { SenderFace } from './SenderFace';
import { SendState } from './SendState';
import { Tick } from './Tick';

/** What stands around a message's body: who wrote it, and what has become of it. */
export function MessageCard({ message, children }: PropsWithChildren<{ message: Message }>) {
  const { id, from, creationDate } = message;
  const isOwn = from.user === String(getUid());
  const sender = useSender(from.user);
  const name = useSenderName(from);
  const part = useId();
  const label = `${part}who ${part}what ${part}when`;
  const time = dayAndClock(creationDate, useLocale());
  const kind = useContext(ConversationKind);
  const isNamed = !isOwn && (kind === 'GROUP' || kind === 'service');
  const isSelecting = useAppState(({ chat }) => chat.enterMultipleSelectionMode) ?? false;
  return (
    <li id={rowId(id)} className={`message ${isOwn ? 'message-own' : ''}`} tabIndex={-1} aria-labelledby={label}>
      {isSelecting && <Tick message={message} label={label} />}
      <div className="message-whole" inert={isSelecting}>
        <SenderFace id={from.user} name={name} url={sender?.avatarUrl} isOwn={isOwn} />
        <span id={`${part}who`} className={`message-name ${isNamed ? '' : 'for-readers'}`}>
          {name}
        </span>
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

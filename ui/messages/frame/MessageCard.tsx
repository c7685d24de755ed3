import { type PropsWithChildren, useContext, useId } from 'react';
import type { Message } from '../../../shared/records';
import { useSender } from '../../services/people';
import { getUid } from '../../services/session/identity';
import { useAppState } from '../../store';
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
  const nameId = useId();
  const kind = useContext(ConversationKind);
  const isNamed = !isOwn && (kind === 'GROUP' || kind === 'service');
  const isSelecting = useAppState(({ chat }) => chat.enterMultipleSelectionMode) ?? false;
  return (
    <li id={rowId(id)} className={`message ${isOwn ? 'message-own' : ''}`} tabIndex={-1}>
      {isSelecting && <Tick message={message} labelId={nameId} />}
      <div className="message-whole" inert={isSelecting}>
        <SenderFace message={message} sender={sender} isOwn={isOwn} />
        <span id={nameId} className={`message-name ${isNamed ? '' : 'for-readers'}`}>
          {from.userName || sender?.name}
        </span>
        <div className="message-line">
          <div className="message-body">{children}</div>
          {isOwn && <SendState message={message} />}
        </div>
        <div className="message-foot">
          <MessageFoot message={message} />
        </div>
        <time className="for-readers">{new Date(creationDate).toLocaleTimeString()}</time>
      </div>
    </li>
  );
}

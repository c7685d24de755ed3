import type { PropsWithChildren } from 'react';
import type { Message } from '../../../shared/records';
import { useSender } from '../../services/people';
import { getUid } from '../../services/session/identity';
import { useAppState } from '../../store';
import { Avatar } from '../../widgets/Avatar';
import { rowId } from '../pane/MessagePane';
import { SendState } from './SendState';
import './MessageCard.css';

/** What stands around a message's body: who wrote it, and what has become of it. */
export function MessageCard({ message, children }: PropsWithChildren<{ message: Message }>) {
  const { id, from, creationDate } = message;
  const isOwn = from.user === String(getUid());
  const sender = useSender(from.user);
  const name = from.userName || sender?.name || '';
  const isNamed = useAppState(
    ({ chat: { activeChannel: open } }) => !isOwn && (open?.type === 'GROUP' || Boolean(open?.serviceId)),
  );
  return (
    <li id={rowId(id)} className={`message ${isOwn ? 'message-own' : ''}`}>
      <div className="message-face">
        <Avatar userId={sender?.avatarUrl ? undefined : from.user} url={sender?.avatarUrl} username={name} />
      </div>
      <span className={`message-name ${isNamed ? '' : 'for-readers'}`}>{name}</span>
      <div className="message-line">
        <div className="message-body">{children}</div>
        {isOwn && <SendState message={message} />}
      </div>
      <time className="for-readers">{new Date(creationDate).toLocaleTimeString()}</time>
    </li>
  );
}

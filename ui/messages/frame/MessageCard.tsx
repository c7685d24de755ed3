import { Checkbox } from 'antd';
import { type KeyboardEvent, type MouseEvent, type PropsWithChildren, useId } from 'react';
import type { Message } from '../../../shared/records';
import type { Place } from '../../services/dialogs';
import { useSender } from '../../services/people';
import { AouthorizationManager } from '../../services/session';
import { getUid } from '../../services/session/identity';
import { useAppDispatch, useAppState } from '../../store';
import { toggleSelected } from '../../store/chat/messageActions';
import { rowId } from '../pane/MessagePane';
import './MessageCard.css';
import { MessageFoot } from './MessageFoot';
import { SenderFace } from './SenderFace';
import { SendState } from './SendState';
import { isSelectable } from './selection';

interface MessageCardProps {
  message: Message;
  onMenu(place: Place): void;
}

/** While messages are chosen, each is a box to be ticked, and nothing in it can be opened. */
function useTick(message: Message) {
  const dispatch = useAppDispatch();
  const isSelecting = useAppState(({ chat }) => chat.enterMultipleSelectionMode) ?? false;
  const isTicked = useAppState(
    ({ chat }) => isSelecting && chat.selectedMultipleSelectionMsgs?.some(({ id }) => id === message.id),
  );
  const canTick = isSelecting && isSelectable(message, AouthorizationManager.getMyLocalTenantConfig());
  return { isSelecting, isTicked, canTick, tick: () => dispatch(toggleSelected(message)) };
}

/** What stands around a message's body: who wrote it, what has become of it, and what can be done with it. */
export function MessageCard({ message, onMenu, children }: PropsWithChildren<MessageCardProps>) {
  const { id, from, creationDate } = message;
  const isOwn = from.user === String(getUid());
  const sender = useSender(from.user);
  const nameId = useId();
  const isNamed = useAppState(
    ({ chat: { activeChannel: open } }) => !isOwn && (open?.type === 'GROUP' || Boolean(open?.serviceId)),
  );
  const { isSelecting, isTicked, canTick, tick } = useTick(message);
  const openMenu = ({ target, clientX: x, clientY: y }: MouseEvent) => {
    if (!isSelecting && (target as Element).closest('.message-body')) onMenu({ x, y });
  };
  const openMenuByKey = ({ key, shiftKey, target, currentTarget }: KeyboardEvent) => {
    if (isSelecting || target !== currentTarget) return;
    if (key !== 'ContextMenu' && key !== 'Enter' && !(key === 'F10' && shiftKey)) return;
    const body = currentTarget.querySelector('.message-body')?.getBoundingClientRect();
    if (body) onMenu({ x: body.left, y: body.bottom });
  };
  return (
    <li
      id={rowId(id)}
      className={`message ${isOwn ? 'message-own' : ''} ${isSelecting ? 'message-selecting' : ''}`}
      tabIndex={-1}
      onClick={canTick ? tick : undefined}
      onContextMenu={openMenu}
      onKeyDown={openMenuByKey}
    >
      {isSelecting && (
        <Checkbox
          checked={isTicked}
          disabled={!canTick}
          aria-labelledby={nameId}
          onClick={e => e.stopPropagation()}
          onChange={tick}
        />
      )}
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

import { type MouseEvent, useContext } from 'react';
import type { Message } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import { SenderAvatar } from '../../widgets/SenderAvatar';
import { ConversationKind } from './ConversationKind';

interface SenderFaceProps {
  from: Message['from'];
  isOwn: boolean;
}

/**
 * The sender's picture. A click shows their card. In groups its menu also opens a conversation with them, or mentions
 * them.
 */
export function SenderFace({ from, isOwn }: SenderFaceProps) {
  const kind = useContext(ConversationKind);
  const hasCard = kind === 'GROUP' || kind === 'DIRECT';
  const showCard = ({ clientX: x, clientY: y }: MouseEvent) => void openDialog('visitCard', { id: from.user, x, y });
  return (
    <div className="row-picture message-face" data-menu={(kind === 'GROUP' && !isOwn) || undefined}>
      <SenderAvatar from={from} onClick={hasCard ? showCard : null} />
    </div>
  );
}

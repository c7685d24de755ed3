import { type MouseEvent, useContext } from 'react';
import type { Message } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import type { Sender } from '../../services/people';
import { Avatar } from '../../widgets/Avatar';
import { ConversationKind } from './ConversationKind';

/** Who wrote the message; leads to their card, in groups by its menu also to a conversation with them or a mention. */
export function SenderFace({ message, sender, isOwn }: { message: Message; sender?: Sender; isOwn: boolean }) {
  const kind = useContext(ConversationKind);
  const { user: id, userName } = message.from;
  const hasCard = kind === 'GROUP' || kind === 'DIRECT';
  const showCard = ({ clientX: x, clientY: y }: MouseEvent) => void openDialog('visitCard', { id, x, y });
  return (
    <div className="row-picture message-face" data-menu={(kind === 'GROUP' && !isOwn) || undefined}>
      <Avatar
        userId={sender?.avatarUrl ? undefined : id}
        url={sender?.avatarUrl}
        username={userName || (sender?.name ?? '')}
        onClick={hasCard ? showCard : null}
      />
    </div>
  );
}

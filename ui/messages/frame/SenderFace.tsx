import { type MouseEvent, useContext } from 'react';
import { openDialog } from '../../services/dialogs';
import { Avatar } from '../../widgets/Avatar';
import { ConversationKind } from './ConversationKind';

interface SenderFaceProps {
  id: string;
  name?: string;
  /** Of the picture, for who isn't in the directory. */
  url?: string;
  isOwn: boolean;
}

/** Who wrote the message; leads to their card, in groups by its menu also to a conversation with them or a mention. */
export function SenderFace({ id, name, url, isOwn }: SenderFaceProps) {
  const kind = useContext(ConversationKind);
  const hasCard = kind === 'GROUP' || kind === 'DIRECT';
  const showCard = ({ clientX: x, clientY: y }: MouseEvent) => void openDialog('visitCard', { id, x, y });
  return (
    <div className="row-picture message-face" data-menu={(kind === 'GROUP' && !isOwn) || undefined}>
      <Avatar userId={url ? undefined : id} url={url} username={name} onClick={hasCard ? showCard : null} />
    </div>
  );
}

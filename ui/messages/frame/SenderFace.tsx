import type { MouseEvent } from 'react';
import type { Message } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import { openMenu } from '../../services/menu';
import type { Sender } from '../../services/people';
import { useAppDispatch, useAppState } from '../../store';
import { startChat } from '../../store/chat/createChatChannel';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';

/** Who wrote the message; leads to their card, in groups also to a conversation with them and to a mention. */
export function SenderFace({ message, sender, isOwn }: { message: Message; sender?: Sender; isOwn: boolean }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const type = useAppState(({ chat: { activeChannel: open } }) => (open?.serviceId ? 'SERVICE' : open?.type));
  const { user: id, userName } = message.from;
  const name = userName || sender?.name || '';
  const showCard = ({ clientX: x, clientY: y }: MouseEvent) => {
    if (type === 'GROUP' || type === 'DIRECT') void openDialog('visitCard', { id, x, y });
  };
  const openOwnMenu = (event: MouseEvent) =>
    openMenu(event.nativeEvent, [
      { text: text('sendMsg'), run: () => void dispatch(startChat(id)) },
      { text: `@ ${name}`, run: () => dispatch({ type: 'AT_USER', user: { id, name } }) },
    ]);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the picture in it takes the focus
    <div className="message-face" onContextMenu={type === 'GROUP' && !isOwn ? openOwnMenu : undefined}>
      <Avatar userId={sender?.avatarUrl ? undefined : id} url={sender?.avatarUrl} username={name} onClick={showCard} />
    </div>
  );
}

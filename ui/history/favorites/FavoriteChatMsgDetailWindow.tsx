import { desktop } from '../../../desktop/page';
import { FavoritesDeleteIcon, FavoritesForwardIcon } from '../../icons';
import { InNoticeChannel } from '../../messages/cards';
import { MessageApi } from '../../services/messages';
import { getCurrentTenant } from '../../services/session';
import { Toast } from '../../services/toast';
import { WindowManager, type WindowView } from '../../services/windowManager';
import { useAppDispatch } from '../../store';
import { checkSocketStatus } from '../../store/linkActions';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { useWindowTitle } from '../../widgets/useWindowTitle';
import { MessageEntries } from '../MessageEntry';
import { useOwnText } from '../texts';
import { WindowFrame } from '../WindowFrame';
import { canForward, confirmDelete, forwardFavorite } from './actions';
import { usePartnersTitle } from './titles';

/** Shows the messages of a favorite. */
export const FavoriteChatMsgDetailWindow: WindowView<'favoriteChatMsgDetailWindow'> = ({ input: favorite }) => {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const { collectId, messageList } = favorite;
  const title = usePartnersTitle(favorite) ?? text('messageDetails');
  useWindowTitle(title);
  const remove = async () => {
    if (!(await confirmDelete(() => MessageApi.deleteFavorite(collectId)))) return;
    desktop.tell('favoritesChanged');
    WindowManager.close();
  };
  const forward = async () => {
    // This window stays open when the user goes to another enterprise, which has other people and conversations.
    const owner = getCurrentTenant();
    if (owner && String(owner.id) !== localStorage.getItem('currentEnterprise'))
      return Toast.show(ownText('otherEnterprise', { name: owner.name }));
    await dispatch(checkSocketStatus()); // only the main window is told about the link
    forwardFavorite(favorite);
  };
  const tools = (
    <>
      {canForward(favorite) && (
        <IconButton Icon={FavoritesForwardIcon} title={text('forward')} onClick={() => void forward()} />
      )}
      <IconButton Icon={FavoritesDeleteIcon} title={text('delete')} onClick={() => void remove()} />
    </>
  );
  return (
    <WindowFrame title={title} tools={tools}>
      <InNoticeChannel value>
        <MessageEntries key={collectId} messages={messageList} place="favorite" />
      </InNoticeChannel>
    </WindowFrame>
  );
};

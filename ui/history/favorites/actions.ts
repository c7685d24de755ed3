import type { FavoriteContent } from '../../../shared/records';
import { cards } from '../../messages/cards';
import { openDialog } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { Toast } from '../../services/toast';
import { storedText, type TextLookup } from '../../texts';

export const isMerged = ({ messageType }: FavoriteContent) => messageType === 'extended/complex-message';

/** The title for a direct conversation, with both names. */
export const partnersTitle = ({ channelType, channelName: name2 }: FavoriteContent, text: TextLookup) =>
  channelType === 'DIRECT'
    ? text('favorite_msg_detail_title', { name1: localStorage.getItem('usernamezh') ?? '', name2 })
    : undefined;

/** Whether it can be forwarded. Favorites with several messages can't. */
export const canForward = (favorite: FavoriteContent) =>
  !isMerged(favorite) && Object.hasOwn(cards, favorite.messageList[0]?.type ?? '');

export const forwardFavorite = ({ messageList }: FavoriteContent) =>
  void openDialog('forward', { messages: messageList.slice(0, 1) });

/** Asks whether to delete a favorite. The question stays open if the server fails to do it. */
export const confirmDelete = (remove: () => Promise<unknown>) =>
  openDialog('confirm', {
    alertType: 'warning',
    danger: true,
    title: storedText('tip'),
    message: storedText('delete_favorite_msg_alert'),
    work: async () => {
      try {
        await remove();
      } catch (error) {
        logger.error('deleteCollectChatMsg', error);
        Toast.showTextWithKey('deleteFailed');
        return false;
      }
    },
  });

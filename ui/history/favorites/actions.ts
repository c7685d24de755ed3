import type { FavoriteContent } from '../../../shared/records';
import { cards } from '../../messages/cards';
import { openDialog } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { Toast } from '../../services/toast';
import { storedText, type TextLookup } from '../../texts';

export const isMerged = ({ messageType }: FavoriteContent) => messageType === 'extended/complex-message';

/** For what two people have written each other. */
export const partnersTitle = ({ channelType, channelName: name2 }: FavoriteContent, text: TextLookup) =>
  channelType === 'DIRECT'
    ? text('favorite_msg_detail_title', { name1: localStorage.getItem('usernamezh') ?? '', name2 })
    : undefined;

/** One message goes on as it was; several have no form to go in. */
export const canForward = (favorite: FavoriteContent) =>
  !isMerged(favorite) && Object.hasOwn(cards, favorite.messageList[0]?.type ?? '');

export const forwardFavorite = ({ messageList }: FavoriteContent) =>
  void openDialog('forward', { messages: messageList.slice(0, 1) });

/** Asks first. The question stays where the server keeps the favorite. */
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

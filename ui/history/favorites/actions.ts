import type { FavoriteContent } from '../../../shared/records';
import { cards } from '../../messages/cards';
import { openDialog } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { Toast } from '../../services/toast';
import { storedText } from '../../texts';

export const isMerged = ({ messageType }: FavoriteContent) => messageType === 'extended/complex-message';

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
    message: storedText('deleteFavoriteConfirm'),
    work: async () => {
      try {
        await remove();
      } catch (error) {
        logger.error('deleteFavorite', error);
        Toast.showTextWithKey('deleteFailed');
        return false;
      }
    },
  });

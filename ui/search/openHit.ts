/*
 * Decides what choosing a result does, by its kind. Two cases end early without saving the
 * keyword: a contact when there is no chat tab, which shows the visit card, and the user's own
 * entry, which shows a hint. Otherwise the keyword is saved before anything is opened, and the
 * boolean answer tells the search views whether to close.
 */
import { openDialog, type Place } from '../services/dialogs';
import { eventBus } from '../services/eventBus';
import { getUid } from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { Toast } from '../services/toast';
import { closeSettings, type Work } from '../store';
import { enterChannel, locateToMessage } from '../store/chat/goTo';
import { openPrivateChannelByUser } from '../store/chat/openPrivateChannel';
import { changeTab } from '../store/tabActions';
import type { Hit } from './results/hits';

/** Shows a person's card; true if a conversation was started from it. */
export const showVisitCard = async (id: string, place: Place = { x: 0, y: 0 }) =>
  (await openDialog('visitCard', { id, ...place, align: 'right' })) === true;

export const isMyself = ({ kind, item }: Hit) => kind === 'contacts' && item.id === getUid();

/** Opens a result and remembers the keyword. Answers false if the search goes on. */
export const openHit =
  (hit: Hit, keyword?: string): Work<Promise<boolean>> =>
  async (dispatch, getState) => {
    const hasChat = getState().tabs.navList.some(({ uri }) => uri === 'native://communicate');
    // Comes before the check for oneself, so without the chat tab the user's own entry opens a
    // card as well.
    if (hit.kind === 'contacts' && !hasChat) return showVisitCard(hit.item.id);
    if (isMyself(hit)) {
      Toast.showTextWithKey('selectOthersToCreateChat');
      return false;
    }
    LocalStoreManager.addSaveSearchHistoryKeyword(keyword);
    switch (hit.kind) {
      case 'contacts':
        return dispatch(openPrivateChannelByUser(hit.item));
      case 'apps':
        dispatch(closeSettings());
        // This one app is shown by the drive tab. For others, openApp is emitted only if the
        // change of tab succeeded, but the answer is true in both cases.
        if (hit.item.uri === 'tilo://volume') dispatch(changeTab('native://drive'));
        else if (dispatch(changeTab('native://application'))) eventBus.emit('openApp', hit.item);
        return true;
      case 'message':
      case 'allFileMsgs':
        return dispatch(locateToMessage(hit.item));
      case 'channelMsgs':
        // Passes the message's id if the result carries one, otherwise undefined.
        return dispatch(enterChannel(hit.item.id, hit.item.msg?.id));
      default:
        return dispatch(enterChannel(hit.item.id));
    }
  };

import { type ComposerMode, EVERYBODY, type Message, mentionPattern } from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { alertManager } from '../../services/alertManager';
import { logger } from '../../services/logger';
import { ChatRefusal, isReply, messageManager } from '../../services/messages';
import { ContactsService, nameIn } from '../../services/people';
import { ChannelApi } from '../../services/servers';
import { Toast } from '../../services/toast';
import { uploadDownloadManager } from '../../services/transfers';
import { piecesOf } from '../../services/utils/pieces';
import { type MessageKey, storedLocale, storedText } from '../../texts';
import type { ActiveChannel, Work } from '..';
import { compareByCreationDate } from '../helpers';
import { loadGroupNotice } from './groupNotice';

const warn = (key: MessageKey) => alertManager.alert(storedText(key) ?? '', 'warning');

/** The server takes nothing back after this time. */
const RECALL_MS = 120_000;
const TOO_LATE = '40302';

const markRecalling =
  (id: string, isRecalling: boolean): Work<void> =>
  (dispatch, getState) => {
    const others = getState().chat.recallingMsgIds?.filter(one => one !== id) ?? [];
    dispatch({ type: 'UPDATE_RECALLING_MSGS', list: isRecalling ? [...others, id] : others });
  };

const isAnnouncement = ({ content }: Message) => content.messageType === 'text/announce';

/** Recalls a message for everybody. With the newest announcement the text above the messages is removed, too. */
export const recallMsg =
  (message: Message): Work =>
  async (dispatch, getState) => {
    const { id, channel, creationDate } = message;
    if (serverTime() - creationDate > RECALL_MS) return warn('recallTooLate');
    dispatch(markRecalling(id, true));
    try {
      if (isAnnouncement(message) && getState().chat.msgList.findLast(isAnnouncement)?.id === id) {
        await ChannelApi.saveGroupNotice(channel, '');
        await dispatch(loadGroupNotice());
      }
      await messageManager.recall(message);
    } catch (error) {
      logger.error('ChatContent/recall/错误', id, error);
      const isLate = error instanceof ChatRefusal && String(error.errorCode) === TOO_LATE;
      warn(isLate ? 'recallTooLate' : 'recallFailed');
    } finally {
      dispatch(markRecalling(id, false));
    }
  };

/** Deletes a message that was never sent, so that only this machine has it. */
export const deleteMsg =
  ({ id }: Pick<Message, 'id'>): Work =>
  async (dispatch, getState) => {
    uploadDownloadManager.abort(id); // its file would be sent once the network is back
    const { msgList, commentList } = getState().chat;
    const isOther = (message: Message) => message.id !== id;
    dispatch({ type: 'UPDATE_MSGS', msgList: msgList.filter(isOther) });
    if (commentList && !commentList.every(isOther))
      dispatch({ type: 'UPDATE_COMMENTS', commentList: commentList.filter(isOther) });
    await messageManager.delMsg(id);
  };

/** Begins the selection of several messages, with `message` selected, or ends it. */
export const changeSelectionMode =
  (isSelecting: boolean, message?: Message): Work<void> =>
  dispatch =>
    void dispatch({
      type: 'CHANGE_SELECTION_MODE',
      isSelecting,
      selectedMsgs: message ? [message] : [],
      hasSelectedReply: isSelecting && message !== undefined && isReply(message),
    });

const select =
  (selected: readonly Message[]): Work<void> =>
  dispatch =>
    void dispatch({
      type: 'SELECT_MSGS',
      selectedMsgs: selected,
      hasSelectedReply: selected.some(isReply),
    });

/** Takes recalled messages out of the selection; otherwise they could still be forwarded. */
export const untick =
  (recalled: readonly string[]): Work<void> =>
  (dispatch, getState) => {
    const { selectedMsgs: before = [] } = getState().chat;
    const selected = before.filter(({ id }) => !recalled.includes(id));
    if (selected.length < before.length) dispatch(select(selected));
  };

const MOST_SELECTED = 50;

/** Selects a message or takes it out of the selection, which is kept in the conversation's order. */
export const toggleSelected =
  (message: Message): Work<void> =>
  (dispatch, getState) => {
    const { selectedMsgs: before = [] } = getState().chat;
    const others = before.filter(({ id }) => id !== message.id);
    const isTicked = others.length < before.length;
    if (!isTicked && before.length >= MOST_SELECTED) return Toast.showTextWithKey('selectionLimit');
    dispatch(select(isTicked ? others : [...others, message].sort(compareByCreationDate)));
  };

/** How a message was sent, and to whom. A reply to what is gone since was a text. */
async function modeOf(
  { type, content }: Message,
  channel: ActiveChannel | null = null,
): Promise<ComposerMode | undefined> {
  const { whispers = [], messageType, message } = content;
  const mate = messageType === 'text/burn' && channel?.profile?.id;
  const ids = mate ? [mate] : whispers;
  await ContactsService.findByIds(...ids);
  const users = ids.map(id => ({ id, name: nameIn(storedLocale(), ContactsService.findById(id)) ?? id }));
  if (messageType === 'text/burn') return { kind: 'burn', users };
  if (users.length) return { kind: 'whisper', users };
  if (type !== 'comment/text-plain' || !message) return undefined;
  const answered = await messageManager.getMsg(message).catch(error => logger.warn('re-edit', error));
  return answered && !answered.isRecalled ? { kind: 'reply', message: answered } : undefined;
}

/**
 * Puts the text of a recalled message into the composer, with the people that it mentions, to be sent as it was before.
 */
export const showReEditText =
  (message: Message): Work =>
  async (dispatch, getState) => {
    const { activeChannel, isSelecting } = getState().chat;
    if (isSelecting) return;
    const { text = '', mentions = {} } = message.content;
    await ContactsService.findByIds(...Object.values(mentions)); // then those who have left are known, too
    const mode = await modeOf(message, activeChannel);
    if (getState().chat.activeChannel?.id !== activeChannel?.id) return;
    const locale = storedLocale();
    const named = text.replace(new RegExp(`${mentionPattern(Object.keys(mentions))} ?`, 'g'), (_, key: string) => {
      const id = key === EVERYBODY ? key : String(mentions[key]);
      const name = key === EVERYBODY ? storedText('allMembers') : nameIn(locale, ContactsService.findById(id));
      return `[@${name ?? id}](ravo-contact://${id})`;
    });
    dispatch({ type: 'UPDATE_DRAFT', draftMsg: { pieces: piecesOf(named), mode } });
  };

import type { ChannelListItem, ComposerMode, Draft } from '../../../shared/records';
import { database } from '../../services/database';
import { logger } from '../../services/logger';
import { outgoingOf } from '../../services/utils/pieces';
import type { Work } from '../../store';

export const isBlank = ({ pieces }: Draft) => !outgoingOf(pieces).length;

const readersOf = (mode?: ComposerMode) => mode?.kind === 'whisper' && String(mode.users.map(({ id }) => id).sort());
/** Whether two texts are whispers to different people: put together, one of them would reach somebody else. */
export function areForOthers(one?: ComposerMode, other?: ComposerMode) {
  const [some, others] = [readersOf(one), readersOf(other)];
  return some !== false && others !== false && some !== others;
}

/** Stores the draft of a conversation, so that it survives a crash. An empty one is deleted. */
export function saveDraftMsg(channelId: string, draft: Draft) {
  const saving = isBlank(draft)
    ? database.execute('deleteChannelMsgDraft', { channelId })
    : database.execute('saveChannelMsgDraft', { channelId, draft });
  saving.catch(error => logger.error('a draft is not kept', error));
}

/**
 * Called when the editor is closed: puts the draft into the list of conversations and, if the conversation stays open,
 * where its next editor finds it.
 */
export const leaveDraftMsg =
  (id: string, draft: Draft): Work<void> =>
  (dispatch, getState) => {
    const { activeChannel, channelList } = getState().chat;
    if (!channelList.some(channel => channel.id === id)) return; // the user has left the conversation or its enterprise
    saveDraftMsg(id, draft);
    const draftMsg = isBlank(draft) ? undefined : draft;
    dispatch({
      type: 'UPDATE_CHANNELS',
      channelList: channelList.map(channel => (channel.id === id ? { ...channel, draftMsg } : channel)),
    });
    if (draftMsg && activeChannel?.id === id) dispatch({ type: 'UPDATE_DRAFT', draftMsg });
  };

/** Called when the page goes: the database may have had no room for a draft, or lost it. */
export const saveDraftsAgain = (): Work<void> => (_dispatch, getState) => {
  for (const { id, draftMsg } of getState().chat.channelList) if (draftMsg) saveDraftMsg(id, draftMsg);
};

/** Called when the editor has taken over the open conversation's draft. */
export const clearDraftMsg = (): Work<void> => (dispatch, getState) => {
  const { activeChannel, channelList } = getState().chat;
  const clear = <Item extends ChannelListItem>(channel: Item): Item =>
    channel.draftMsg && channel.id === activeChannel?.id ? { ...channel, draftMsg: undefined } : channel;
  dispatch({
    type: 'CLEAR_DRAFT',
    draftMsg: null,
    activeChannel: activeChannel && clear(activeChannel),
    channelList: channelList.map(clear),
  });
};

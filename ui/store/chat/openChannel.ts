import type { ChannelListItem } from '../../../shared/records';
import { database } from '../../services/database';
import { logger } from '../../services/logger';
import type { Work } from '..';
import { compareChannels } from './channels';

/** So many messages come at a time: what one frame can draw. */
const PAGE = 25;

/** The conversations as they were stored last. */
export const getDefaultChannelList = (): Work => async dispatch => {
  const channelList = await database.query('findAllChannels');
  dispatch({ type: 'INIT_CHANNELLIST_WITH_CACHE', channelList: channelList.sort(compareChannels) });
};

/** Marks the conversation at once; its messages follow from the database. */
export const openChannel =
  (channel: ChannelListItem): Work =>
  async (dispatch, getState) => {
    if (getState().chat.activeChannel?.id === channel.id) return;
    dispatch({ type: 'OPEN_NEW_CHANNEL', activeChannel: channel, draftMsg: channel.draftMsg });
    try {
      const stored = await database.query('findChannelMsgs', { cid: channel.id, limit: PAGE });
      const { activeChannel, msgList } = getState().chat;
      if (activeChannel?.id !== channel.id) return;
      // A push may have come during the question, before or after it was stored.
      const came = msgList.filter(({ id }) => !stored.some(message => message.id === id));
      dispatch({ type: 'INIT_CARD_MSG', msgList: [...stored, ...came], isTheEnd: stored.length < PAGE, goTo: {} });
    } catch (error) {
      logger.error('openChannel', error);
    }
  };

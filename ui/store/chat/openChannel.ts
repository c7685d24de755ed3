import type { ChannelListItem } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ChannelService, SocketRequestApi } from '../../services/messages';
import type { Work } from '..';
import { loadNewest, refreshNewest, showMessage } from './loadMessages';
import { updateChannel } from './oneChannel';

/** Marks the conversation at once; its messages and people follow from the database. `messageId`: it opens there. */
export const openChannel =
  (channel: ChannelListItem, messageId?: string): Work =>
  async (dispatch, getState) => {
    const { id, unReadNums, hide, draftMsg } = channel;
    const isOpen = () => getState().chat.activeChannel?.id === id;
    if (isOpen()) return messageId ? dispatch(showMessage(messageId, true)) : undefined;
    dispatch({ type: 'OPEN_NEW_CHANNEL', activeChannel: channel, draftMsg });
    if (unReadNums) SocketRequestApi.wsMarkChannelRead(id);
    if (unReadNums || hide) dispatch(updateChannel(id, { unReadNums: 0, hasAtMe: false, hide: false }));
    try {
      await dispatch(messageId ? showMessage(messageId, true) : loadNewest(id));

      const { members, administrators } = (await ChannelService.getChannelById(id)) ?? {};
      if (members) dispatch(updateChannel(id, { members, administrators }));
      if (hide) await ChannelService.hideChannel(id, false);
      await dispatch(refreshNewest(id));
    } catch (error) {
      logger.error('openChannel', error);
    }
  };

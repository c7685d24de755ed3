import { logger } from '../../services/logger';
import { ChannelService, messageManager } from '../../services/messages';
import { ChannelApi, type ServiceAccount } from '../../services/servers';
import type { Work } from '..';
import { sortChannels } from './channels';
import { initChannelList } from './loadChannels';

/** Takes a conversation out of the list and the database; the server keeps it. */
const removeLocalChannel =
  (id: string): Work =>
  async (dispatch, getState) => {
    const isListed = () => getState().chat.channelList.some(channel => channel.id === id);
    if (!isListed()) return;
    await ChannelService.deleteChannel(id);
    const channelList = getState().chat.channelList.filter(channel => channel.id !== id);
    dispatch({ type: 'REMOVE_CHANNEL', channelList: sortChannels(channelList) });
  };

/** Follows an account, whose conversation then comes into the list. False when the server refuses. */
export const followService =
  (account: ServiceAccount): Work<Promise<boolean>> =>
  async dispatch => {
    try {
      await ChannelApi.followService(account);
    } catch (error) {
      logger.warn('followService', error);
      return false;
    }
    await dispatch(initChannelList());
    return true;
  };

/** Stops following an account, and deletes its conversation here. False when the server refuses. */
export const unfollowService =
  (account: ServiceAccount): Work<Promise<boolean>> =>
  async (dispatch, getState) => {
    const channel = getState().chat.channelList.find(({ serviceId }) => serviceId === account.id);
    try {
      await ChannelApi.unfollowService(account);
    } catch (error) {
      logger.warn('unfollowService', error);
      return false;
    }
    if (!channel) return true;
    // The server has agreed, so that a failure here is no reason to answer false.
    const forget = Promise.all([dispatch(removeLocalChannel(channel.id)), messageManager.delChannelMsgs(channel.id)]);
    await forget.catch(error => logger.error('removeLocalChannel', error));
    return true;
  };

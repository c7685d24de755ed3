import type { ChannelListItem } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ChannelService, SocketRequestApi } from '../../services/messages';
import { ChannelApi } from '../../services/servers';
import { Toast } from '../../services/toast';
import type { Work } from '..';
import { updateChannel } from './oneChannel';

/** Marks the conversation read where it has unread messages; the open one when none is named. */
export const clearUnreadNum =
  (id?: string): Work<void> =>
  (dispatch, getState) => {
    const { channelList, activeChannel } = getState().chat;
    const channel = channelList.find(one => one.id === (id ?? activeChannel?.id));
    if (!channel?.unReadNums) return;
    SocketRequestApi.wsMarkChannelRead(channel.id);
    dispatch(updateChannel(channel.id, { unReadNums: 0, hasAtMe: false }));
  };

/** The list scrolls there and marks it. */
export const focusOnChannel =
  (focusChannel: ChannelListItem): Work<void> =>
  dispatch =>
    void dispatch({ type: 'FOCUS_CHANNEL', focusChannel });

/** Asks the server for a change, then shows and keeps it; a refusal is told and changes nothing. */
const change =
  (channel: ChannelListItem, ask: () => Promise<unknown>, after: Partial<ChannelListItem>): Work =>
  async dispatch => {
    try {
      await ask();
      dispatch(updateChannel(channel.id, after));
      await ChannelService.saveChannel({ ...channel, ...after });
    } catch (error) {
      logger.error('a conversation stays as it was', error);
      Toast.showTextWithKey('mute_failed');
    }
  };

/** Pins it to the top. The entry of the service accounts is this client's own. */
export const stickChannel = (channel: ChannelListItem, stick: boolean) =>
  change(channel, async () => channel.type === 'ServiceNumberList' || ChannelApi.focusChannel(channel.id, stick), {
    stick,
  });

export const muteChannel = (channel: ChannelListItem, dnd: boolean) =>
  change(channel, () => ChannelApi.muteChannel(channel.id, dnd), { dnd });

/** Takes it out of the list until somebody writes there again. */
export const hideChannel =
  (channel: ChannelListItem): Work =>
  async (dispatch, getState) => {
    await dispatch(change(channel, () => ChannelService.hideChannel(channel.id), { hide: true }));
    const { channelList, activeChannel } = getState().chat;
    const isHidden = channelList.find(({ id }) => id === channel.id)?.hide;
    if (isHidden && activeChannel?.id === channel.id)
      dispatch({ type: 'HIDE_CHANNEL_SUCCESS', channelList, activeChannel: null });
  };

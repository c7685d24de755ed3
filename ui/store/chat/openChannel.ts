import type { ChannelListItem } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ChannelService, messageManager, SocketRequestApi } from '../../services/messages';
import type { Work } from '..';
import { updateChannel } from './oneChannel';

/** So many messages come at a time: what one frame can draw. */
export const PAGE = 25;

/** Shows the newest stored messages of the open conversation. */
export const loadNewest =
  (id: string): Work =>
  async (dispatch, getState) => {
    const stored = await messageManager.findChannelMsgs(id, PAGE);
    const { activeChannel, msgList } = getState().chat;
    if (activeChannel?.id !== id) return;
    // A push may have come during the question, before or after it was stored.
    const newest = stored.at(-1)?.creationDate ?? 0;
    const came = msgList.filter(
      ({ id, creationDate }) => creationDate >= newest && !stored.some(message => message.id === id),
    );
    dispatch({
      type: 'INIT_CARD_MSG',
      msgList: [...stored, ...came],
      isTheEnd: stored.length < PAGE,
      hasNewer: false,
      goTo: {},
    });
  };

/** Marks the conversation at once; its messages and people follow from the database. */
export const openChannel =
  (channel: ChannelListItem): Work =>
  async (dispatch, getState) => {
    const { id, unReadNums, hide, draftMsg } = channel;
    const isOpen = () => getState().chat.activeChannel?.id === id;
    if (isOpen()) return;
    dispatch({ type: 'OPEN_NEW_CHANNEL', activeChannel: channel, draftMsg });
    if (unReadNums) SocketRequestApi.wsMarkChannelRead(id);
    if (unReadNums || hide) dispatch(updateChannel(id, { unReadNums: 0, hasAtMe: false, hide: false }));
    try {
      await dispatch(loadNewest(id));

      const { members, administrators } = (await ChannelService.getChannelById(id)) ?? {};
      if (members) dispatch(updateChannel(id, { members, administrators }));
      if (hide) await ChannelService.hideChannel(id, false);
    } catch (error) {
      logger.error('openChannel', error);
    }
  };

import type { ChannelListItem } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ChannelService, messageManager, SocketRequestApi } from '../../services/messages';
import type { Work } from '..';
import { compareByCreationDate } from '../helpers';
import { keyOf } from './messages';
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
    const known = new Set(stored.map(keyOf));
    const came = msgList.filter(message => message.creationDate >= newest && !known.has(keyOf(message)));
    dispatch({
      type: 'INIT_CARD_MSG',
      msgList: [...stored, ...came],
      isTheEnd: stored.length < PAGE,
      hasNewer: false,
      goTo: {},
    });
  };

/** What the server knows better than the database: who has read what, what was recalled, and what was never stored here. */
const refreshNewest =
  (id: string): Work =>
  async (dispatch, getState) => {
    const newest = await messageManager.findPreMsgByChannel(id, undefined, undefined, PAGE);
    const { activeChannel, msgList, isTheEnd, hasNewer } = getState().chat;
    if (activeChannel?.id !== id || hasNewer) return;
    const held = new Map(msgList.map(message => [keyOf(message), message]));
    for (const message of newest) {
      const before = held.get(keyOf(message));
      if (JSON.stringify(before) !== JSON.stringify(message)) held.set(keyOf(message), message);
    }
    const all = [...held.values()].sort(compareByCreationDate);
    dispatch({ type: 'UPDATE_CARD_MSG', msgList: all, isTheEnd: isTheEnd && newest.length < PAGE });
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
      await dispatch(refreshNewest(id));
    } catch (error) {
      logger.error('openChannel', error);
    }
  };

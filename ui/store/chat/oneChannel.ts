import type { ChannelListItem } from '../../../shared/records';
import { database } from '../../services/database';
import { forEnterprise } from '../../services/here';
import { ChannelService, type Push } from '../../services/messages';
import type { Work } from '..';
import { changeChannel, compareChannels, eventOf, readerOf, timeOf } from './channels';
import type { ActiveChannel } from './conversation';

/**
 * Changes a conversation in the list and, where it is open, there too. Only the open one has its members in the state.
 */
export const updateChannel =
  (id: string, change: Partial<ActiveChannel>): Work<void> =>
  (dispatch, getState) => {
    const { channelList, activeChannel } = getState().chat;
    const { members: _, administrators: __, ...shown } = change;
    dispatch({
      type: 'UPDATE_CHANNELLIST_ACTIVECHANNEL',
      channelList: channelList
        .map(channel => (channel.id === id ? { ...channel, ...shown } : channel))
        .sort(compareChannels),
      activeChannel: activeChannel?.id === id ? { ...activeChannel, ...change } : activeChannel,
    });
  };

/** Takes over what the server says of a conversation and its people. */
export const refreshChannel =
  (id: string): Work =>
  async dispatch => {
    const found = await ChannelService.getLatestChannelInfo(id);
    if (!found) return;
    const { msg: _, timestamp: __, unReadNums: ___, hasAtMe: ____, ...facts } = found; // the list's are newer
    dispatch(updateChannel(id, facts));
  };

/** The conversation in the list; one that isn't there yet is fetched. Undefined where the server has none. */
export const requestChannelInfo =
  (id: string): Work<Promise<ChannelListItem | undefined>> =>
  async (dispatch, getState) => {
    const findListed = () => getState().chat.channelList.find(channel => channel.id === id);
    const listed = findListed();
    if (listed) return listed;
    const found = await ChannelService.getLatestChannelInfo(id);
    if (!found) return undefined;
    const { members: _, administrators: __, ...channel } = found;
    // A push may have brought it into the list meanwhile.
    if (!findListed())
      dispatch({
        type: 'UPDATE_CHANNELLIST',
        channelList: [...getState().chat.channelList, channel].sort(compareChannels),
      });
    return findListed();
  };

/** Recalled messages are looked for in at most this many. */
const MOST_SEARCHED = 300;

/**
 * Works out anew what the list shows of a conversation. Needed when messages were recalled or a mention was read: only
 * the database knows which message is the newest then, and whether another one mentions the user.
 */
export const recount =
  (id: string, recalled: readonly string[] = []): Work =>
  async (dispatch, getState) => {
    const find = () => getState().chat.channelList.find(channel => channel.id === id);
    const unread = find()?.unReadNums ?? 0;
    const stored = await database.query('findChannelMsgs', {
      cid: id,
      limit: Math.min(Math.max(unread, 1), MOST_SEARCHED),
    });
    const me = readerOf(getState()).id;
    const gone = stored.filter(message => recalled.includes(message.id) && message.recall?.from.id !== me).length;
    const countLeft = () => Math.max(0, (find()?.unReadNums ?? 0) - gone);
    const count = countLeft();
    const found = count && (await database.query('findMention', { cid: id, count }));
    const now = find();
    if (!now) return;
    const unReadNums = countLeft();
    const mention = (unReadNums && found) || undefined;
    const newest = stored.at(-1);
    // A message that has come during the query is newer than its answer, which also leaves out messages that vanish
    // once read.
    const isOvertaken = now.msg && !recalled.includes(now.msg.id) && timeOf(now) > (newest?.creationDate ?? 0);
    const shown = isOvertaken
      ? {}
      : { msg: mention ?? newest ?? now.msg, timestamp: newest?.creationDate, hasAtMe: mention !== undefined };
    dispatch(updateChannel(id, { ...shown, unReadNums }));
  };

/** Pushes about conversations that aren't in the list yet, kept while those are fetched from the server. */
const strangers = new Map<string, Push[]>();
forEnterprise(() => strangers.clear());

const isWelcome = (push: Push) =>
  push.kind === 'message' && !['GROUP_CHAT_DISMISS', 'GROUP_CHAT_QUIT'].includes(eventOf(push.message));

/**
 * For pushes about a conversation that isn't in the list: fetches it and puts it there. Answers undefined when it was
 * there already, is being fetched, or isn't wanted.
 */
export const meetChannel =
  (id: string, pushes: readonly Push[]): Work<Promise<ChannelListItem | undefined>> =>
  async (dispatch, getState) => {
    const earlier = strangers.get(id);
    if (earlier) return void earlier.push(...pushes);
    if (!pushes.some(isWelcome)) return;
    const about = [...pushes];
    strangers.set(id, about);
    try {
      const found = await ChannelService.getLatestChannelInfo(id);
      const { channelList } = getState().chat;
      if (!found || channelList.some(channel => channel.id === id)) return;
      const { members: _, administrators: __, ...item } = found;
      const channel = changeChannel({ ...item, unReadNums: 0, hasAtMe: false }, about, readerOf(getState()));
      if (!channel) return;
      dispatch({ type: 'UPDATE_CHANNELLIST', channelList: [...channelList, channel].sort(compareChannels) });
      return channel;
    } finally {
      strangers.delete(id);
    }
  };

import type { ChannelListItem, Message } from '../../../shared/records';
import { database } from '../../services/database';
import { whileHere } from '../../services/here';
import { logger } from '../../services/logger';
import { ChannelService, type Push } from '../../services/messages';
import { isNews, sendNotification } from '../../services/notifications';
import { Toast } from '../../services/toast';
import type { Work } from '..';
import { tellRead } from './channelActions';
import {
  changeChannel,
  changeFacts,
  eventOf,
  isFarewell,
  isNewIn,
  type Reader,
  readerOf,
  sortChannels,
  sortPushes,
} from './channels';
import { compareSoon } from './compareSoon';
import { locateToMessage } from './goTo';
import { loadGroupNotice } from './groupNotice';
import { untick } from './messageActions';
import { changeMessages } from './messages';
import { meetChannel, refreshChannel, tellGone } from './oneChannel';
import { openChannel } from './openChannel';

const recalledIn = (pushes: readonly Push[]) => pushes.flatMap(push => (push.kind === 'recall' ? push.id : []));

/**
 * Applies pushes that came together to the list and the open conversation, with a single action so that all is drawn
 * once.
 */
export const takePushes =
  (pushes: readonly Push[]): Work<void> =>
  (dispatch, getState) => {
    const { chat } = getState();
    const reader = readerOf(getState());
    const sorted = sortPushes(pushes);
    const aboutOpen = sorted.get(reader.openChannel ?? '') ?? [];

    const changes = new Map<string, { before: ChannelListItem; after?: ChannelListItem }>();
    const channelList = chat.channelList.flatMap(before => {
      const about = sorted.get(before.id);
      if (!about) return before;
      const after = changeChannel(before, about, reader);
      changes.set(before.id, { before, after });
      return after ?? [];
    });
    const open = changes.get(reader.openChannel ?? '');
    const hasLeft = open && !open.after;
    if (hasLeft && aboutOpen.some(push => push.kind === 'dismiss' && push.by !== reader.id)) tellGone(open.before);
    const { msgList, isTheEnd, hasNewer, goTo, bottomNoticeNum, firstUnseenId, notSaveStates } = aboutOpen.reduce(
      changeMessages,
      chat,
    );
    dispatch({
      type: 'TAKE_PUSHES',
      channelList: sortChannels(channelList),
      activeChannel: chat.activeChannel && !hasLeft ? aboutOpen.reduce(changeFacts, chat.activeChannel) : null,
      ...{ msgList, isTheEnd, hasNewer, goTo, bottomNoticeNum, firstUnseenId, notSaveStates },
    });
    dispatch(untick(recalledIn(aboutOpen)));
    for (const [id, about] of sorted) dispatch(compareSoon([id], recalledIn(about).length > 0));

    const attempt = (work: Work) => void dispatch(work).catch(error => logger.error('takePushes', error));
    for (const [id, about] of sorted) {
      const { before, after } = changes.get(id) ?? {};
      // Whoever has left may be back already.
      const news = before ? about.slice(about.findLastIndex(push => isFarewell(push, reader)) + 1) : about;
      attempt(before && after ? followUp(before, after, about, reader) : greet(id, news));
    }
    // What comes late was told with all that was missed.
    const isLate = (push: Push) => {
      const known = push.kind === 'message' && changes.get(push.message.channel)?.before;
      return known && !isNewIn(push.message, known);
    };
    attempt(
      tellNews(
        pushes.filter(push => !isLate(push)),
        id => changes.get(id)?.after,
      ),
    );
    for (const push of pushes) {
      if (push.kind === 'refusal') tellRefusal(push.reply.body);
      if (push.kind === 'states')
        attempt(() =>
          database.execute('updateMessageReadStatusExt', {
            msgId: push.id,
            channelId: push.channel,
            msgStates: push.states,
          }),
        );
    }
  };

/** What remains to be done at the server and in the database after a conversation has changed. */
const followUp =
  (before: ChannelListItem, after: ChannelListItem, about: readonly Push[], reader: Reader): Work =>
  async dispatch => {
    const { id } = after;
    const messages = about.flatMap(push => (push.kind === 'message' ? push.message : []));
    const recalled = recalledIn(about);
    const isOwn = ({ from }: Message) => from.user === reader.id;
    // Whoever answers on another device has read what is open here.
    const isRead = reader.isLooking ? !messages.every(isOwn) : before.unReadNums > 0 && messages.some(isOwn);
    if (id === reader.openChannel && isRead && !after.unReadNums) dispatch(tellRead(id));
    await Promise.all([
      before.hide && !after.hide && ChannelService.hideChannel(id, false),
      // The recalled message may have been the group's announcement.
      id === reader.openChannel &&
        after.type === 'GROUP' &&
        (recalled.length > 0 || messages.some(({ content }) => content.messageType === 'text/announce')) &&
        dispatch(loadGroupNotice()),
      // With its members the group's picture changes, and whom one can mention.
      messages.some(message => eventOf(message).startsWith('GROUP_MEMBER')) && dispatch(refreshChannel(id)),
    ]);
  };

/** For pushes about a conversation that isn't in the list yet. A group that the user has just joined is opened. */
const greet =
  (id: string, about: readonly Push[]): Work =>
  async dispatch => {
    const channel = await dispatch(meetChannel(id, about));
    if (!channel) return;
    if (channel.msg && eventOf(channel.msg) === 'GROUP_MEMBER_JOIN') await dispatch(openChannel(channel));
    else await dispatch(tellNews(about, () => channel));
  };

/** Shows one notice for pushes that came together; a click on it opens its message. */
const tellNews =
  (pushes: readonly Push[], find: (id: string) => ChannelListItem | undefined): Work =>
  async dispatch => {
    if (document.hasFocus()) return;
    for (const push of pushes) {
      const channel = push.kind === 'message' && find(push.message.channel);
      if (!channel || !isNews(push.message, channel)) continue;
      if (await whileHere(sendNotification(push.message, channel))) dispatch(locateToMessage(push.message));
      return;
    }
  };

function tellRefusal(body: unknown) {
  const { errorCode } = (body ?? {}) as { errorCode?: string };
  Toast.showTextWithKey(errorCode === 'ChannelSilentError' ? 'channel_was_banned' : 'sensitive_content');
}

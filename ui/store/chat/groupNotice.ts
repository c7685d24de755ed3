import { database } from '../../services/database';
import { logger } from '../../services/logger';
import { ChannelService } from '../../services/messages';
import { ChannelApi } from '../../services/servers';
import type { Work } from '..';
import type { ActiveChannel, GroupNoticeDetail } from './conversation';

/** Loads the open group's announcement; a read one stays read until its text or time changes. */
export const loadGroupNotice = (): Work => async (dispatch, getState) => {
  const isOpen = () => getState().chat.activeChannel?.id === channel;
  const channel = getState().chat.activeChannel?.id;
  if (!channel) return;
  const show = (notice: Omit<GroupNoticeDetail, 'channel'>) => {
    if (isOpen()) dispatch({ type: 'LOAD_GROUP_NOTICE', groupNoticeDetail: { ...notice, channel } });
  };
  // An announcement that is shown already stays while it is loaded again, and when that fails.
  const { groupNoticeDetail: before } = getState().chat;
  const known = before?.channel === channel ? before : undefined;
  if (!known) show({ state: 'start' });
  try {
    const [{ detail = {} }, local] = await Promise.all([
      ChannelApi.getGroupNotice(channel),
      // The stored copy is only needed to tell whether the user has read it.
      database
        .query('findGroupAnnouncement', { channelId: channel })
        .catch(error => void logger.error('loadGroupNotice', error)),
    ]);
    const isSame =
      local?.announcement === detail.announcement && String(local?.lastUpdate) === String(detail.last_update);
    show({ ...detail, readState: isSame && local?.readState === '1' ? '1' : '0', state: 'success' });
  } catch (error) {
    logger.error('loadGroupNotice', error);
    show({ ...known, state: 'error', error });
  }
};

/** The open group's announcement no longer stands over its messages. */
export const closeGroupNoticePage = (): Work<void> => (dispatch, getState) => {
  const { noticePage, ...activeChannel } = getState().chat.activeChannel ?? ({} as ActiveChannel);
  if (noticePage) dispatch({ type: 'CLOSE_GROUP_NOTICE_PAGE', activeChannel });
};

/** Opens the announcement of the open group over its messages, to be read or to be written. */
export const openGroupNoticePage =
  (channelId: string, defaultValue = '', isEditing = false): Work<void> =>
  (dispatch, getState) => {
    const { activeChannel } = getState().chat;
    if (activeChannel?.id !== channelId) return;
    const page: ActiveChannel['noticePage'] = { channelId, defaultValue, isEditing, openTime: Date.now() };
    dispatch({ type: 'OPEN_GROUP_NOTICE_PAGE', activeChannel: { ...activeChannel, noticePage: page } });
  };

/** The user has seen the open group's announcement. */
export const setGroupNoticeRead = (): Work => async (dispatch, getState) => {
  const notice = getState().chat.groupNoticeDetail;
  if (!notice || notice.readState === '1') return;
  const groupNoticeDetail = { ...notice, readState: '1' } as const;
  dispatch({ type: 'LOAD_GROUP_NOTICE', groupNoticeDetail });
  await ChannelService.saveGroupAnnouncement(groupNoticeDetail);
};

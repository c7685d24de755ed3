import type { ChannelUser } from '../../../shared/records';
import type { Work } from '..';
import { focusOnChannel } from './channelActions';
import { findPrivateChannel } from './channels';
import { createChatChannel } from './createChatChannel';
import { openChannel } from './openChannel';

/** Opens the conversation with somebody, at once where there is one. False where it can't be begun. */
export const openPrivateChannelByUser =
  (person: Pick<ChannelUser, 'id' | 'name'>): Work<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { channelList } = getState().chat;
    const known = findPrivateChannel(channelList, person.id);
    if (!known) return dispatch(createChatChannel([person]));
    dispatch(focusOnChannel(known));
    await dispatch(openChannel(known));
    return true;
  };

import type { ChannelUser } from '../../../shared/records';
import type { Work } from '..';
import { findPrivateChannel } from './channels';
import { createChatChannel } from './createChatChannel';
import { enterChannel } from './goTo';

/** Shows the conversation with somebody, at once where there is one. False where it can't be begun. */
export const openPrivateChannelByUser =
  (person: Pick<ChannelUser, 'id' | 'name'>): Work<Promise<boolean>> =>
  async (dispatch, getState) => {
    const known = findPrivateChannel(getState().chat.channelList, person.id);
    return known ? dispatch(enterChannel(known.id)) : dispatch(createChatChannel([person], 'newChatFailedTryAgain'));
  };

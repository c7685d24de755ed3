import type { Message } from '../../../shared/records';
import { Toast } from '../../services/toast';
import { UsageStatistics } from '../../services/usageStatistics';
import { closeSettings, type Work } from '..';
import { changeTab } from '../tabActions';
import { storedOwnText } from '../texts';
import { focusOnChannel } from './channelActions';
import { openChannel } from './openChannel';

/** Shows a conversation on its tab, whatever was shown before; at a message of it where one is named. False where it is gone. */
export const enterChannel =
  (id: string, messageId?: string): Work<boolean> =>
  (dispatch, getState) => {
    const channel = getState().chat.channelList.find(channel => channel.id === id);
    if (!channel) {
      Toast.show(storedOwnText('channelGone'));
      return false;
    }
    dispatch(changeTab('native://communicate'));
    dispatch(closeSettings());
    void dispatch(openChannel(channel, messageId));
    dispatch(focusOnChannel(channel)); // only now, since opening a conversation clears this
    UsageStatistics.sendPv({ functionID: 'openChannel', functionType: 'native://communicate' });
    return true;
  };

/** Opens a message's conversation there, with those around it. */
export const locateToMessage = ({ id, channel }: Pick<Message, 'id' | 'channel'>) => enterChannel(channel, id);

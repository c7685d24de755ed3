import type { Message, MessageSendState } from '../../../shared/records';
import { database } from '../../services/database';
import { logger } from '../../services/logger';
import type { Work } from '..';
import { updateChannel } from './oneChannel';

/** Changes a message wherever it is shown: in the open conversation, and as the last one of any. */
export const changeMessage =
  (id: string, change: Partial<Message>): Work<void> =>
  (dispatch, getState) => {
    const { channelList, msgList } = getState().chat;
    const channel = channelList.find(({ msg }) => msg?.id === id);
    if (channel?.msg) dispatch(updateChannel(channel.id, { msg: { ...channel.msg, ...change } }));
    if (!msgList.some(message => message.id === id)) return;
    const changed = msgList.map(message => (message.id === id ? { ...message, ...change } : message));
    dispatch({ type: 'SEND_MSG_PROGRESS', msgList: changed });
  };

/** Shows and keeps how far a message of the user's has got. */
export const changeSendState =
  (id: string, sendState: MessageSendState): Work =>
  async dispatch => {
    dispatch(changeMessage(id, { sendState }));
    // A database that fails holds up nothing that comes after this.
    await database
      .execute('changeMsgState', { msgId: id, state: sendState })
      .catch(error => logger.error('a state is not kept here', error));
  };

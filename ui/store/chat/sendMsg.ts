import { desktop } from '../../../desktop/page';
import { type Message, type MessageSendState, messageSendState } from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { database } from '../../services/database';
import { ExceptionReporter } from '../../services/exceptionReporter';
import { forEnterprise } from '../../services/here';
import { logger } from '../../services/logger';
import { messageManager, type OutgoingMessage } from '../../services/messages';
import { getUid } from '../../services/session';
import type { Work } from '..';
import { reconnect } from '../linkActions';
import { loadNewest } from './loadMessages';
import { changeMessage, changeSendState } from './oneMessage';
import { deliver } from './outbox';
import { takePushes } from './takePushes';

const { SENDING, SUCCESSFUL, SEND_ERR } = messageSendState;

const underWay = new Set<string>();
forEnterprise(() => underWay.clear());

/** Stores a message. Where that fails, it can be sent all the same. */
const keep = (message: Message): Promise<unknown> =>
  messageManager.saveMsg(message).catch(error => logger.error('a message is not kept here', error));

/** Shows and stores an own message before it is sent, and scrolls the open conversation to its end. */
export const showPreview =
  (message: Message): Work =>
  async (dispatch, getState) => {
    const { activeChannel, msgList, hasNewer } = getState().chat;
    const isOpen = activeChannel?.id === message.channel;
    // The message of a file is shown since its upload began.
    if (msgList.some(({ id }) => id === message.id)) dispatch(changeMessage(message.id, message));
    else if (isOpen && !hasNewer) dispatch({ type: 'SHOW_OWN_MSG', msgList: [...msgList, message], goTo: {} });
    await keep(message);
    if (isOpen && hasNewer) await dispatch(loadNewest(message.channel));
  };

/**
 * Sends a message that is shown already, and marks it as sent or failed. `triedAt`: an attempt at that time may
 * have arrived. If the user leaves the enterprise meanwhile, it is sent when they return, by `sendLeftOver`.
 */
const send =
  (message: Message, triedAt?: number): Work<Promise<Message>> =>
  async dispatch => {
    const { id, channel } = message;
    underWay.add(id);
    try {
      if (!navigator.onLine) throw new Error('未连接网络');
      const copy = await dispatch(deliver(message, triedAt));
      const sent = { ...message, ...copy, localPath: message.localPath, sendState: SUCCESSFUL };
      if (copy.id)
        // As a push, since it may also have come as one: then this changes nothing.
        dispatch(takePushes([{ kind: 'message', message: sent }]));
      else dispatch(changeMessage(id, { sendState: SUCCESSFUL }));
      await keep(sent);
      return sent;
    } catch (error) {
      logger.error('a message was not sent', error);
      ExceptionReporter.sendException({ errorUrl: 'chat/sendMsg_error', errorInfo: { error, channelId: channel } });
      desktop.tell('checkNetwork');
      await dispatch(changeSendState(id, SEND_ERR));
      return { ...message, sendState: SEND_ERR };
    } finally {
      underWay.delete(id);
    }
  };

/**
 * Shows a message at once, sends it, and answers whether it was sent. The user may open another conversation meanwhile.
 * `triedAt`: an attempt since that time may have arrived.
 */
export const sendMsg =
  (
    outgoing: OutgoingMessage,
    channel: string,
    localPath?: string,
    onDone?: (message: Message) => void,
    triedAt?: number,
  ): Work<Promise<MessageSendState>> =>
  async (dispatch, getState) => {
    const { type, channelType, uploadId = crypto.randomUUID(), ...content } = outgoing;
    const preview: Message = {
      ...{ id: uploadId, uploadId, type, channel, channelType, content, localPath },
      creationDate: serverTime(),
      from: { user: getUid() },
      sendState: SENDING,
    };
    if (getState().link.socketStatus !== 'connected') void dispatch(reconnect());
    await dispatch(showPreview(preview));
    const sent = await dispatch(send(preview, triedAt));
    onDone?.(sent);
    return sent.sendState;
  };

/** Tries once more what has failed, and answers what became of it. */
export const resendMsg =
  (message: Message): Work<Promise<Message>> =>
  async dispatch => {
    await dispatch(changeSendState(message.id, SENDING));
    return dispatch(send({ ...message, uploadId: message.id }, message.creationDate));
  };

/** Sends messages that were on their way when the program ended or the user left the enterprise. */
export const sendLeftOver = (): Work => async dispatch => {
  for (const message of await database.query('findMsgsOnTheirWay'))
    if (!underWay.has(message.id)) void dispatch(send({ ...message, uploadId: message.id }, message.creationDate));
};

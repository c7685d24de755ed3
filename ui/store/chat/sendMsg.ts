import { desktop } from '../../../desktop/page';
import { type Message, type MessageSendState, messageSendState } from '../../../shared/records';
import { logger } from '../../services/logger';
import { messageManager, newTracer, type OutgoingMessage, SocketRequestApi } from '../../services/messages';
import { AouthorizationManager } from '../../services/session';
import type { Work } from '..';
import { updateChannel } from './oneChannel';
import { loadNewest } from './openChannel';
import { takePushes } from './takePushes';

/**
 * Shows the message at once, sends it, and answers what became of it. It keeps its id through all of this, and its
 * conversation, whichever is open meanwhile.
 */
export const sendMsg =
  (
    outgoing: OutgoingMessage,
    channel: string,
    localPath?: string,
    onDone?: (message: Message) => void,
  ): Work<Promise<MessageSendState>> =>
  async (dispatch, getState) => {
    const { type, channelType, tmpId: _, uploadId = crypto.randomUUID(), ...content } = outgoing;
    const tracer = newTracer(`pc_ws_send_${channel}`);
    const preview: Message = {
      ...{ id: uploadId, uploadId, tracer, type, channel, channelType, content, localPath },
      creationDate: Date.now(),
      from: { user: String(AouthorizationManager.getUid()) },
      sendState: messageSendState.SENDING,
    };
    const show = async (message: Message) => {
      const saving = messageManager.saveMsg(message);
      dispatch(updateChannel(channel, { msg: message }));
      const { activeChannel, msgList, hasNewer } = getState().chat;
      if (activeChannel?.id === channel) {
        const isShown = msgList.some(({ id }) => id === uploadId);
        if (isShown) {
          const changed = msgList.map(one => (one.id === uploadId ? message : one));
          dispatch({ type: 'SEND_MSG_PROGRESS', msgList: changed });
        } else if (!hasNewer) {
          dispatch({ type: 'SEND_PREVIEW_MSG', msgList: [...msgList, message], goTo: {} });
        }
      }
      await saving;
      // Whoever writes goes to the end, from wherever they were reading.
      if (activeChannel?.id === channel && hasNewer) await dispatch(loadNewest(channel));
    };

    await show(preview);
    try {
      const stored = await SocketRequestApi.wsSendMessage({ ...outgoing, uploadId }, channel, tracer);
      const sent = { ...preview, ...stored, localPath, sendState: messageSendState.SUCCESSFUL };
      dispatch(takePushes([{ kind: 'message', message: sent }])); // the same message may have come as a push already
      onDone?.(sent);
      return sent.sendState;
    } catch (error) {
      logger.error('a message was not sent', error);
      desktop.tell('check_network_status');
      const failed = { ...preview, sendState: messageSendState.SEND_ERR };
      await show(failed);
      onDone?.(failed);
      return failed.sendState;
    }
  };

import type { ContactHit, Message } from '../../../shared/records';
import { ExceptionReporter } from '../../services/exceptionReporter';
import {
  ChannelService,
  copyMessage,
  factsAmongOthers,
  isSent,
  mergeMessages,
  type OutgoingMessage,
} from '../../services/messages';
import { ChannelApi } from '../../services/servers';
import { getCurrentEnterprise, getUid } from '../../services/session';
import { stripMarkdown } from '../../services/utils/text';
import type { Work } from '../../store';
import { findPrivateChannel } from '../../store/chat/channels';
import { resendMsg, sendMsg } from '../../store/chat/sendMsg';

/** Answers the id of the conversation with a person, and creates one if there is none. */
export const findOrCreateChannel =
  (person: Pick<ContactHit, 'id'>): Work<Promise<string>> =>
  async (_dispatch, getState) => {
    const { channelList } = getState().chat;
    const known = findPrivateChannel(channelList, person.id);
    try {
      if (known?.hide) await ChannelService.hideChannel(known.id, false);
      return known?.id ?? String((await ChannelApi.createChannelV1({ mate: person.id })).id);
    } catch (error) {
      ExceptionReporter.sendException({ errorUrl: '/action/chat/createContactForwardChannel', errorInfo: error });
      throw error;
    }
  };

/** The copy was stored in its conversation, but not sent. */
export class UnsentError extends Error {
  constructor(readonly copy: Message) {
    super('the message was not sent');
  }
}
const check = (copy: Message) => {
  if (!isSent(copy)) throw new UnsentError(copy);
};

/** Sends a message like one that the user has written; fails if it isn't sent. */
const deliver =
  (message: OutgoingMessage, target: string, localPath?: string): Work =>
  async dispatch =>
    void (await dispatch(sendMsg(message, target, localPath, check)));

/** Tries to send the copy again. */
export const deliverAgain =
  (copy: Message): Work =>
  async dispatch =>
    check(await dispatch(resendMsg(copy)));

const forwardMsg =
  (message: Message, target: string): Work =>
  async dispatch => {
    const copy = await copyMessage(message, target);
    if (!copy) throw new Error(`a message of type ${message.type} can't be forwarded`);
    const text = { type: 'text/plain', text: stripMarkdown(copy.text), mentions: {} };
    const outgoing = { ...(copy.type === 'text/markdown' ? text : copy), tmpId: message.id };
    await dispatch(deliver(outgoing as OutgoingMessage, target, message.localPath));
  };

/** Forwards the messages separately, but with one request, so that either all arrive or none. */
async function forwardOneByOne(messages: readonly Message[], target: string) {
  const messageList = await Promise.all(
    messages.map(async message => {
      const { id, creationDate } = message;
      const copy = await copyMessage(message, target);
      const facts = { ...factsAmongOthers(message), parent: id, tmpId: id, sendTime: creationDate };
      // Each sent file has an upload id of its own. With the original's id, the copy would replace the original in its
      // sender's window.
      const upload = facts.status && { uploadId: crypto.randomUUID() };
      return {
        parent: message.id,
        parentCid: message.channel,
        messageBody: copy ? { ...copy, ...facts, ...upload } : {},
      };
    }),
  );
  await ChannelApi.forwardMessages({
    messageList,
    enterprise: getCurrentEnterprise(),
    channel: target,
    fromUserName: localStorage.getItem('usernamezh') ?? '',
    fromUserId: getUid(),
    to: [],
  });
}

const mergeForward =
  (messages: readonly Message[], target: string, mergedAt: number): Work =>
  async dispatch => {
    const messageList = await mergeMessages(messages, target);
    await dispatch(deliver({ type: 'extended/complex-message', tmpId: mergedAt, messageList }, target));
  };

/** Forwards messages to one conversation, merged into one if `mergedAt` is given. Fails if they aren't sent. */
export function forward(messages: readonly Message[], target: string, mergedAt?: number): Work {
  if (mergedAt) return mergeForward(messages, target, mergedAt);
  const [message, ...others] = messages;
  return message && !others.length ? forwardMsg(message, target) : () => forwardOneByOne(messages, target);
}

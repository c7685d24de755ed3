import type { Message } from '../../../shared/records';
import { once } from '../once';
import { ChannelApi } from '../servers';
import { mergeMessages } from './copies';

/** `title` is what the conversation is called now. */
async function collect(channel: string, title: string, messageType: string, id: string, messages: readonly Message[]) {
  const messageList = await mergeMessages(messages);
  const source = `channel_message://${channel}/${id}`;
  const content = JSON.stringify({ messageType, singleMember: title, channel, messageList });
  const isKept = async () => (await ChannelApi.getCollectChatMsg()).some(favorite => favorite.source === source);
  await once(source, () => ChannelApi.collectChatMsg({ type: 'CHANNEL_MESSAGE', source, content }), isKept);
}

/** The user's favorites among the messages. What the server refuses is thrown. */
export const MessageApi = {
  collectSingleChatMessages: (channel: string, title: string, message: Message) =>
    collect(channel, title, message.type, message.id, [message]),
  /** All of them as one favorite. */
  mergeCollectionChatMessages: (channel: string, title: string, messages: readonly Message[]) =>
    collect(channel, title, 'extended/complex-message', `${Date.now()}.${crypto.randomUUID()}`, messages),
  getAllCollectChatMsgs: ChannelApi.getCollectChatMsg,
  deleteCollectChatMsg: (id: string) =>
    once(
      `no favorite ${id}`,
      () => ChannelApi.deleteCollectChatMsg(id),
      async () => (await ChannelApi.getCollectChatMsg()).every(favorite => favorite.id !== id),
    ),
};

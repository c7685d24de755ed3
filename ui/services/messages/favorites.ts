import type { Message } from '../../../shared/records';
import { once } from '../once';
import { ChannelApi } from '../servers';
import { mergeMessages } from './copies';

/** `title` is what the conversation is called now. */
async function collect(channel: string, title: string, messageType: string, id: string, messages: readonly Message[]) {
  const messageList = await mergeMessages(messages);
  const source = `channel_message://${channel}/${id}`;
  const content = JSON.stringify({ messageType, singleMember: title, channel, messageList });
  const isKept = async () => (await ChannelApi.getFavorites()).some(favorite => favorite.source === source);
  await once(source, () => ChannelApi.addFavorite({ type: 'CHANNEL_MESSAGE', source, content }), isKept);
}

/** The user's favorites among the messages. What the server refuses is thrown. */
export const MessageApi = {
  addMessage: (channel: string, title: string, message: Message) =>
    collect(channel, title, message.type, message.id, [message]),
  /** All of them as one favorite. */
  addMerged: (channel: string, title: string, messages: readonly Message[]) =>
    collect(channel, title, 'extended/complex-message', `${Date.now()}.${crypto.randomUUID()}`, messages),
  getFavorites: ChannelApi.getFavorites,
  deleteFavorite: (id: string) =>
    once(
      `no favorite ${id}`,
      () => ChannelApi.deleteFavorite(id),
      async () => (await ChannelApi.getFavorites()).every(favorite => favorite.id !== id),
    ),
};

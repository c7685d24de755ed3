import { type ChatMessage, type Message, type MessageStates, messageSendState } from './messages';

function toStates({ sent, delivered, read }: NonNullable<ChatMessage['states']>): MessageStates {
  const lists = Object.entries({ sent, delivered, read }).filter(([, ids]) => ids);
  return Object.fromEntries(lists.map(([name, ids]) => [name, ids?.map(String)]));
}

/**
 * Turns what the chat server says into the message that this client works with. What only the sender's own client can
 * know isn't taken from others: files on this machine, and under which id a message stood here before the server had it.
 */
export function toMessage(said: ChatMessage, ownId: string | number): Message {
  const { id, type, channel, from, states } = said;
  const creationDate = new Date(said.creationDate).getTime();
  if (!id || !channel || !said.content || Number.isNaN(creationDate)) throw new Error(`message ${id} isn't whole`);
  const { local: _, mentions, uploadId, ...content } = said.content;
  const user = String(from?.user ?? '');
  const preview = uploadId && user === String(ownId) ? { uploadId: String(uploadId) } : undefined;
  return {
    id: String(id),
    type,
    channel: String(channel),
    content: { ...content, ...(mentions && { mentions }), ...preview },
    creationDate,
    from: {
      user,
      ...(from?.enterprise && { enterprise: String(from.enterprise) }),
      ...(from?.userName && { userName: from.userName }),
    },
    sendState: messageSendState.SUCCESSFUL,
    ...(states && { states: toStates(states) }),
    ...preview,
  };
}

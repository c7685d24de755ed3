import type { MessageType } from './contents';
import { type ChatMessage, type Message, type MessageStates, messageSendState } from './messages';
import { isRecord, toContent, toMentions, wordsOf } from './toMessageContent';

export function toStates({ sent, delivered, read }: NonNullable<ChatMessage['states']>): MessageStates {
  const lists = Object.entries({ sent, delivered, read }).filter(([, ids]) => ids);
  return Object.fromEntries(lists.map(([name, ids]) => [name, ids?.map(String)]));
}

/** The names of message types in older servers and phones. */
const OLDER_NAMES: Partial<Record<string, MessageType>> = {
  txt_rich: 'text/plain',
  res_image: 'media/image',
  res_file: 'file/regular-file',
  res_link: 'extended/links',
  txt_comment: 'comment/text-plain',
};

/**
 * Turns the chat server's form of a message into this client's. Fields that only the sender's own client can know
 * aren't taken from other people: paths on this machine, and the id under which the message was shown before the server
 * had it.
 */
export function toMessage(said: ChatMessage, ownId: string | number): Message {
  const { id, channel, from, states } = said;
  const creationDate = new Date(said.creationDate).getTime();
  if (!id || !channel || Number.isNaN(creationDate)) throw new Error(`message ${id} isn't whole`);
  const saidType = (isRecord(said.content) && said.type) || ''; // of no type, it shows as a new message
  const { local: _, mentions, uploadId, ...own } = isRecord(said.content) ? said.content : {};
  if (saidType === 'txt_comment') Object.assign(own, { message: String(own.mid), text: own.source });
  const named = Object.hasOwn(OLDER_NAMES, saidType) ? (OLDER_NAMES[saidType] as MessageType) : saidType;
  const { type, content } = toContent(named, own);
  const user = String(from?.user ?? '');
  const preview = uploadId && user === String(ownId) ? { uploadId: String(uploadId) } : undefined;
  return {
    id: String(id),
    type,
    channel: String(channel),
    content: { ...content, ...(isRecord(mentions) && { mentions: toMentions(mentions) }), ...preview },
    creationDate,
    from: {
      user,
      ...(from?.enterprise && { enterprise: String(from.enterprise) }),
      ...(from?.userName && { userName: wordsOf(from.userName) }),
    },
    sendState: messageSendState.SUCCESSFUL,
    ...(states && { states: toStates(states) }),
    ...preview,
  };
}

/** The same for a list. Messages that can't be read are reported and left out. */
export const toMessages = (said: ChatMessage[], ownId: string | number, tell: (failure: unknown) => void) =>
  said.flatMap(one => {
    try {
      return toMessage(one, ownId);
    } catch (failure) {
      tell(failure);
      return [];
    }
  });

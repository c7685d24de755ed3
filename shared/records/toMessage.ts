import type { MessageType } from './contents';
import { type ChatMessage, type Message, type MessageStates, messageSendState } from './messages';

function toStates({ sent, delivered, read }: NonNullable<ChatMessage['states']>): MessageStates {
  const lists = Object.entries({ sent, delivered, read }).filter(([, ids]) => ids);
  return Object.fromEntries(lists.map(([name, ids]) => [name, ids?.map(String)]));
}

/** What older servers and phones call a type of message. */
const OLDER_NAMES: Partial<Record<string, MessageType>> = {
  txt_rich: 'text/plain',
  res_image: 'media/image',
  res_file: 'file/regular-file',
  res_link: 'extended/links',
  txt_comment: 'comment/text-plain',
};

/** What a message says, whatever its sender has put there in place of a text. */
export const wordsOf = (text: unknown) => (typeof text === 'string' ? text : text ? JSON.stringify(text) : '');
/** Lists, searches and notices show these: one message mustn't keep them from showing all others. */
const TEXTS = ['text', 'name', 'title', 'subtitle', 'category', 'media', 'url', 'detail'];
/** A file's name as it is shown: signs that turn the direction of writing would put another ending at its end. */
export const plainName = (name: string) => name.replace(/\p{Bidi_Control}/gu, '');

/**
 * Turns what the chat server says into the message that this client works with. What only the sender's own client can
 * know isn't taken from others: files on this machine, and under which id a message stood here before the server had it.
 */
export function toMessage(said: ChatMessage, ownId: string | number): Message {
  const { id, type, channel, from, states } = said;
  const creationDate = new Date(said.creationDate).getTime();
  if (!id || !channel || !said.content || Number.isNaN(creationDate)) throw new Error(`message ${id} isn't whole`);
  const { local: _, mentions, uploadId, ...content } = said.content;
  if (type === 'txt_comment') Object.assign(content, { message: String(content.mid), text: content.source });
  for (const field of TEXTS) if (field in content) content[field] = wordsOf(content[field]);
  if ('name' in content) content.name = plainName(String(content.name));
  const user = String(from?.user ?? '');
  const preview = uploadId && user === String(ownId) ? { uploadId: String(uploadId) } : undefined;
  return {
    id: String(id),
    type: Object.hasOwn(OLDER_NAMES, type) ? (OLDER_NAMES[type] as MessageType) : type,
    channel: String(channel),
    content: { ...content, ...(mentions && { mentions }), ...preview },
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

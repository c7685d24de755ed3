import type { MessageType } from './contents';
import { type ChatMessage, type Message, type MessageStates, messageSendState } from './messages';

export function toStates({ sent, delivered, read }: NonNullable<ChatMessage['states']>): MessageStates {
  const lists = Object.entries({ sent, delivered, read }).filter(([, ids]) => ids);
  return Object.fromEntries(lists.map(([name, ids]) => [name, ids?.map(String)]));
}

const toMentions = (mentions: object) =>
  Object.fromEntries(Object.entries(mentions).map(([key, id]) => [key, String(id)]));

/** The names of message types in older servers and phones. */
const OLDER_NAMES: Partial<Record<string, MessageType>> = {
  txt_rich: 'text/plain',
  res_image: 'media/image',
  res_file: 'file/regular-file',
  res_link: 'extended/links',
  txt_comment: 'comment/text-plain',
};

/** The words of a field that should be a text, whatever the sender has put there. */
export const wordsOf = (text: unknown) => (typeof text === 'string' ? text : text ? JSON.stringify(text) : '');
/** Fields that have to be texts: otherwise one message could break the list, search or notice that shows it. */
const TEXTS = ['text', 'name', 'title', 'subtitle', 'category', 'media', 'url', 'detail', 'message'] as const;
/** A file name without characters that change the writing direction: they can make an ending look like another one. */
export const shownName = (name: string) => name.replace(/\p{Bidi_Control}/gu, '');

/**
 * Turns the chat server's form of a message into this client's. Fields that only the sender's own client can know
 * aren't taken from other people: paths on this machine, and the id under which the message was shown before the server
 * had it.
 */
export function toMessage(said: ChatMessage, ownId: string | number): Message {
  const { id, channel, from, states } = said;
  const creationDate = new Date(said.creationDate).getTime();
  if (!id || !channel || Number.isNaN(creationDate)) throw new Error(`message ${id} isn't whole`);
  const saysSomething = typeof said.content === 'object' && said.content !== null;
  const type = (saysSomething && said.type) || ''; // of no type, it shows as a new message and nothing else
  const { local: _, mentions, uploadId, ...content } = saysSomething ? said.content : {};
  if (type === 'txt_comment') Object.assign(content, { message: String(content.mid), text: content.source });
  if (Array.isArray(content.whispers)) content.whispers = content.whispers.map(String);
  for (const field of TEXTS) if (field in content) content[field] = wordsOf(content[field]);
  if ('name' in content) content.name = shownName(String(content.name));
  const user = String(from?.user ?? '');
  const preview = uploadId && user === String(ownId) ? { uploadId: String(uploadId) } : undefined;
  return {
    id: String(id),
    type: Object.hasOwn(OLDER_NAMES, type) ? (OLDER_NAMES[type] as MessageType) : type,
    channel: String(channel),
    content: { ...content, ...(mentions && { mentions: toMentions(mentions) }), ...preview },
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

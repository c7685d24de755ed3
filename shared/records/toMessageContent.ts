import type { MessageContent, MessageType } from './contents';

type Said = Record<string, unknown>;
export const isRecord = (said: unknown): said is Said => typeof said === 'object' && said !== null;

export const toMentions = (mentions: object) =>
  Object.fromEntries(Object.entries(mentions).flatMap(([key, id]) => (id === null ? [] : [[key, String(id)]])));

/** The words of a field that should be a text, whatever the sender has put there. */
export const wordsOf = (text: unknown) => (typeof text === 'string' ? text : text ? JSON.stringify(text) : '');
/** Fields that have to be texts: otherwise one message could break the list, search or notice that shows it. */
const TEXTS = ['text', 'name', 'title', 'subtitle', 'category', 'media', 'url', 'detail', 'message'] as const;
/** A file name without characters that change the writing direction: they can make an ending look like another one. */
export const shownName = (name: string) => name.replace(/\p{Bidi_Control}/gu, '');
/** The name at the end of a file's path on the server, where a number may follow it. */
const nameAtEnd = (path: unknown) => String(wordsOf(path).split('/').at(-1)).replace(/\|\d*$/, '');

/** A number above 0, or 0 for what isn't known. */
function amountOf(said: unknown) {
  const amount = Number(said);
  return amount > 0 && amount < Infinity ? amount : 0;
}

/** A picture's file, which has a size only if both sides are known. */
function toPicture({ width, height, ...file }: Said) {
  const sides = { width: amountOf(width), height: amountOf(height) };
  return {
    ...file,
    ...(sides.width && sides.height ? sides : { width: 0, height: 0 }),
    ...('media' in file && { media: wordsOf(file.media) }),
  };
}
const PICTURES = ['raw', 'thumbnail', 'preview'];

const named = ({ name, fileName, media, raw }: Said) => ({
  name: wordsOf(name || fileName) || nameAtEnd(isRecord(raw) ? raw.media : media),
});
const sized = (said: Said) => ({ ...named(said), size: amountOf(said.size) });
const lasting = ({ duration }: Said) => ({ duration: amountOf(duration) });

/**
 * What a message of each type always has: the fields of which it needs at least one, since it would be an empty box
 * otherwise, and those that are completed.
 */
const WHOLE: { readonly [Type in MessageType]: readonly [needed?: string, complete?: (said: Said) => object] } = {
  'text/plain': ['text message'],
  'text/markdown': ['text'],
  'comment/text-plain': ['text'],
  'media/image': ['name', named],
  'media/voice': ['media', lasting],
  'media/video': ['name', said => ({ ...sized(said), ...lasting(said) })],
  'file/regular-file': ['name', sized],
  'extended/links': ['title', ({ title, url }) => ({ title: title || url })],
  'extended/card': [],
  'extended/complex-message': [
    'messageList',
    ({ messageList: list }) => ({ messageList: Array.isArray(list) ? list.filter(entry => entry?.type) : [] }),
  ],
  // Only the back end says more about a group's event.
  'text/system': ['text', ({ members }) => ({ members: wordsOf(members), extra: undefined })],
};

/**
 * Completes what somebody said, so that nothing is missing, or of another kind, that a screen relies on. Where there is
 * nothing to show it is of no type.
 */
export function toContent(type: string, said: object): { type: string; content: MessageContent } {
  const content: Said = { ...said };
  for (const field of TEXTS) if (field in content) content[field] = wordsOf(content[field]);
  for (const field of PICTURES) {
    const picture = content[field];
    if (isRecord(picture)) content[field] = toPicture(picture);
    else delete content[field];
  }
  if (Array.isArray(content.whispers)) content.whispers = content.whispers.map(String);
  const [needed, complete] = Object.hasOwn(WHOLE, type) ? WHOLE[type as MessageType] : [];
  Object.assign(content, complete?.(content));
  if ('name' in content) content.name = shownName(String(content.name));
  if (!needed) return { type, content };
  const saysSomething = needed.split(' ').some(field => String(content[field] ?? '').trim());
  return { type: saysSomething ? type : '', content };
}

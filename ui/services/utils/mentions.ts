import { EVERYBODY } from '../../../shared/records';
/** A mention as the editor writes it; the name ends where the link to its person begins. */
export const MENTION = /\[@((?:(?!\[@).)+?)\]\(ravo-contact:\/\/(\d+)\)/g;

/** Keys are times in milliseconds, counted from this day so that they stay short. */
const KEYS_SINCE = 1_515_513_600_000;

/** A key that stands in a sent text for the person of its nth mention, between "@" and a blank. */
export const mentionKey = (id: string, index: number) =>
  id === EVERYBODY ? EVERYBODY : String(Date.now() - KEYS_SINCE + 1000 * index);

/** How a person, or everybody, is written in a message's `mentions`. */
export const mentionedId = (id: string) => (id === EVERYBODY ? 'EVERYBODY' : id);

/** The text as it is sent: "@", a key and a blank in place of each mention, and the keys' people beside it. */
export function extractTxtMsg(text: string) {
  const mentions: Record<string, string> = {};
  let count = 0;
  const plain = text.replace(MENTION, (_markup, _name, id: string) => {
    const key = mentionKey(id, count++);
    mentions[key] = mentionedId(id);
    return `@${key} `;
  });
  return { type: 'text/plain' as const, text: plain, mentions };
}

import type { MentionMap, Piece } from '../../../shared/records';
import { emojiCodePattern } from '../../emoji';
import { MENTION, mentionedId, mentionKey } from './mentions';

/** The pieces of a plain text: its emoji codes are emojis, and mentions written as markup are mentions. */
export function piecesOf(text: string) {
  const pieces: Piece[] = [];
  const parts = text.split(MENTION); // a text, then the name, the id and the next text for each mention
  for (let at = 0; at < parts.length; at += 3) {
    const [words = '', name, id] = parts.slice(at, at + 3);
    for (const [index, part] of words.split(emojiCodePattern).entries()) {
      if (index % 2) pieces.push({ type: 'emoji', name: part.slice(1, -1) });
      else if (part) pieces.push({ type: 'text', text: part });
    }
    if (name && id) pieces.push({ type: 'mention', id, name: name.replace(/^#|#$/g, '') });
  }
  return pieces;
}

/** The pieces as other programs get them, and as the conversation list shows a draft: there `picture` stands for each picture. */
export const plainText = (pieces: readonly Piece[], picture = '') =>
  pieces
    .map(piece => {
      if (piece.type === 'text') return piece.text;
      if (piece.type === 'emoji') return `[${piece.name}]`;
      return piece.type === 'mention' ? `@${piece.name} ` : picture;
    })
    .join('');

export type Outgoing = { text: string; mentions: MentionMap } | { picture: string };

/** What is sent: each picture alone, and each text between them, in which a mention is "@", a key and a blank. */
export function outgoingOf(pieces: readonly Piece[]) {
  const outgoing: Outgoing[] = [];
  for (const piece of pieces) {
    if (piece.type === 'picture') {
      outgoing.push({ picture: piece.source });
      continue;
    }
    let last = outgoing.at(-1);
    if (!last || 'picture' in last) outgoing.push((last = { text: '', mentions: {} }));
    if (piece.type === 'mention') {
      const key = mentionKey(piece.id, Object.keys(last.mentions).length);
      last.mentions[key] = mentionedId(piece.id);
      last.text += `@${key} `;
    } else {
      last.text += plainText([piece]);
    }
  }
  return outgoing.filter(one => 'picture' in one || one.text.trim());
}

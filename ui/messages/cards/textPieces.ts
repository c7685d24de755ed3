import { mentionPattern } from '../../../shared/records';
import { emojiCodePattern } from '../../emoji';

/** A stretch of a message's text: plain words, or something with a look of its own. */
export type TextPiece =
  | { kind: 'text'; text: string }
  | { kind: 'emoji'; text: string }
  /** `key` stands for somebody in the message's `mentions`. */
  | { kind: 'mention'; text: string; key: string }
  | { kind: 'link'; text: string; url?: string };

/** What follows a host: its port, a path, a query. Each character is looked at once, whatever somebody writes. */
const REST = String.raw`(?::\d{2,4})?(?:\/?[\w.?=&%#-]|[~+:@!$*](?=[\w/%]))*\/?`;
/**
 * An address, a bare host name, or a numeric one. A name begins where its run of labels does: looked for at every later
 * letter too, a long text would take minutes.
 */
const LINK = String.raw`https?:\/\/[\w-]+(?:\.[\w-]+)*${REST}|(?<![\w-]\.?)(?:(?:[\w-]+\.)+[a-zA-Z_-]+${REST}|\d+(?:\.\d+){3}(?::\d{2,4})?)`;
const linkPattern = new RegExp(LINK, 'g');

/** The address that a click on a found or given link may open: http and https alone; bare hosts get their scheme. */
export function webAddress(link: string) {
  const address = /^[\w+-]+:(?!\d{2,4}(?:[/?#]|$))/.test(link) ? link : `http://${link.replace(/^\/\//, '')}`;
  return /^https?:\/\//i.test(address) && URL.canParse(address) ? address : undefined;
}

/** Whether the text holds an address somewhere. */
export const hasLink = (text: string) => text.search(linkPattern) >= 0;

const EMOJI = `(?<emoji>${emojiCodePattern.source.slice(1, -1)})`;

function cut(text: string, pattern: RegExp) {
  const pieces: TextPiece[] = [];
  let end = 0;
  for (const { 0: found, index, groups = {} } of text.matchAll(pattern)) {
    if (index > end) pieces.push({ kind: 'text', text: text.slice(end, index) });
    end = index + found.length;
    if (groups.key) pieces.push({ kind: 'mention', text: found, key: groups.key });
    else if (groups.emoji) pieces.push({ kind: 'emoji', text: found });
    else pieces.push({ kind: 'link', text: found, url: webAddress(found) });
  }
  if (end < text.length) pieces.push({ kind: 'text', text: text.slice(end) });
  return pieces;
}

/** More would hold up the window: beyond it, emojis and links are text, and then mentions too. */
const MOST_PIECES = 3000;
const MOST_WITH_MENTIONS = 10_000;
/** What is longer is cut, between words where there are some: the browser lays out one part after the other. */
const PART = /.{1,4000}(?:\s|$)|.{1,4000}/gsu;

/** Cuts a text into lines, and these into what is drawn one after the other. */
export function textPieces(text: string, mentionKeys: readonly string[] = []): TextPiece[][] {
  const pattern = new RegExp(`${mentionPattern(mentionKeys)}|${EMOJI}|${LINK}`, 'g');
  const lines = text.split('\n').flatMap(line => (line.match(PART) ?? ['']).map(part => cut(part, pattern)));
  if (lines.length + lines.flat().length <= MOST_PIECES) return lines;
  const parts = text.match(PART) ?? [];
  const mention = new RegExp(mentionPattern(mentionKeys), 'g');
  const named = parts.map(part => cut(part, mention));
  return named.flat().length <= MOST_WITH_MENTIONS ? named : parts.map(text => [{ kind: 'text', text }]);
}

import { mentionPattern } from '../../../shared/records';
import { emojiCodePattern } from '../../emoji';

/** A piece of a message's text: plain text, or something that is shown in another way. */
export type TextPiece =
  | { kind: 'text'; text: string }
  | { kind: 'emoji'; text: string }
  /** `key` is the person's key in the message's `mentions`. */
  | { kind: 'mention'; text: string; key: string }
  | { kind: 'link'; text: string; url?: string };

/**
 * What follows a host name: port, path and query. The pattern looks at each character only once, so no text can make it
 * slow.
 */
const REST = String.raw`(?::\d{2,4})?(?:\/?[\w.?=&%#-]|[~+:@!$*](?=[\w/%]))*\/?`;
/**
 * A web address, a host name or an IP address. Host names are only matched from the beginning of a word: trying every
 * letter would take minutes for a long text.
 */
const LINK = String.raw`https?:\/\/[\w-]+(?:\.[\w-]+)*${REST}|(?<![\w-]\.?)(?:(?:[\w-]+\.)+[a-zA-Z_-]+${REST}|\d+(?:\.\d+){3}(?::\d{2,4})?)`;
const linkPattern = new RegExp(LINK, 'g');

/** The address that a click on a link opens; undefined unless it is http or https. Host names alone get "http://". */
export function webAddress(link: string) {
  const address = /^[\w+-]+:(?!\d{2,4}(?:[/?#]|$))/.test(link) ? link : `http://${link.replace(/^\/\//, '')}`;
  return /^https?:\/\//i.test(address) && URL.canParse(address) ? address : undefined;
}

/** Whether a text contains a link. */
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

/**
 * Texts with more pieces would block the window. Beyond the first limit emojis and links are shown as plain text,
 * beyond the second mentions, too.
 */
const MOST_PIECES = 3000;
const MOST_WITH_MENTIONS = 10_000;
/**
 * Longer texts are split into parts, between lines or else words if possible, because the browser lays them out one by
 * one.
 */
const PART = /.{1,4000}(?:\n|$)|.{1,4000}\s|.{1,4000}/gsu;

/** Splits a text into lines, and each line into pieces. */
export function textPieces(text: string, mentionKeys: readonly string[] = []): TextPiece[][] {
  const pattern = new RegExp(`${mentionPattern(mentionKeys)}|${EMOJI}|${LINK}`, 'g');
  const lines = text.split('\n').flatMap(line => (line.match(PART) ?? ['']).map(part => cut(part, pattern)));
  if (lines.length + lines.flat().length <= MOST_PIECES) return lines;
  const parts = text.match(PART) ?? [];
  const mention = new RegExp(mentionPattern(mentionKeys), 'g');
  const named = parts.map(part => cut(part, mention));
  return named.flat().length <= MOST_WITH_MENTIONS ? named : parts.map(text => [{ kind: 'text', text }]);
}

import { wordsOf } from '../../shared/records';
import { emojiCodePattern } from './codes';

/** A stretch of a text as it is shown: plain words, an emoji's code, or a highlighted keyword. */
export interface TextPiece {
  text: string;
  kind?: 'emoji' | 'keyword';
}

export interface HighlightOptions {
  /** What to highlight, taken literally, in any letter case. */
  keyword?: string;
  renderEmoji?: boolean;
  /** Highlights each spelling only at its first place. True by default. */
  onlyFirst?: boolean;
  /** If given, each word of `keyword` is searched for by itself. */
  keywordSeparator?: string;
}

/** Nobody types a longer keyword, and a pattern of some ten thousand characters can't be compiled. */
const LONGEST_KEYWORD = 5000;

function keywordPattern({ keyword = '', keywordSeparator }: HighlightOptions) {
  const words = keywordSeparator ? keyword.split(' ').filter(word => word.trim()) : [keyword];
  if (!words.join('') || keyword.length > LONGEST_KEYWORD) return undefined;
  const literally = words.map(word => word.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'));
  return new RegExp(`(${literally.join('|')})`, 'gi');
}

/** Cuts a text into pieces that a view draws one after the other. */
export function highlightText(said?: string, options: HighlightOptions = {}) {
  const text = wordsOf(said); // messages stored by older versions may contain something else than a text
  const { renderEmoji = false, onlyFirst = true } = options;
  const pattern = keywordPattern(options);
  const highlighted = new Set<string>();
  let isRepeated = false;

  const pieces: TextPiece[] = [];
  const add = (text: string, kind?: TextPiece['kind']) => {
    const last = pieces.at(-1);
    if (!kind && last && !last.kind) last.text += text;
    else if (text) pieces.push({ text, kind });
  };

  const highlight = (part: string, at: number) => {
    if (!part) return;
    isRepeated = highlighted.has(part);
    const isMarked = at % 2 === 1 && !(onlyFirst && isRepeated);
    if (isMarked) highlighted.add(part);
    add(part, isMarked ? 'keyword' : undefined);
  };

  // Each pattern is a single group, so `split` puts what it has found at the odd places.
  (renderEmoji ? text.split(emojiCodePattern) : [text]).forEach((stretch, at) => {
    if (at % 2) add(stretch, 'emoji');
    // When the keyword has come up again at the end of a stretch, the stretches after it are no longer searched.
    else if (!pattern || (onlyFirst && isRepeated)) add(stretch);
    else stretch.split(pattern).forEach(highlight);
  });
  return pieces;
}

import type { Message } from '../../../shared/records';
import type { Findings, FoundKind } from '../../store/chat/search';

/** A result: something of one of the kinds, or a single message of a conversation with several. */
export type Hit =
  { [Kind in FoundKind]: { kind: Kind; item: Findings[Kind] } }[FoundKind] | { kind: 'message'; item: Message };

/** The message whose words the result shows. */
export function messageIn({ kind, item }: Hit) {
  if (kind === 'channelMsgs') return item.msg;
  return kind === 'message' || kind === 'allFileMsgs' ? item : undefined;
}

/** The same result with other words in place of its message's. */
export function saying(hit: Hit, words: string): Hit {
  const { kind, item } = hit;
  if (kind === 'channelMsgs') return { kind, item: { ...item, msg: item.msg && { ...item.msg, display: words } } };
  if (kind === 'message') return { kind, item: { ...item, display: words } };
  return kind === 'allFileMsgs' ? { kind, item: { ...item, content: { ...item.content, name: words } } } : hit;
}

/** A row in a list of results. Each kind of row has its own height. */
export type Row = { key: string } & (
  | { title: string }
  /** A button that shows more results, or a line that says why there are none. */
  | { line: string; onPress?(): void }
  | { hit: Hit; isExpanded?: boolean }
  /** The button that continues in the dialog that searches everything. */
  | { searchMore: true }
);
export type Choice = Extract<Row, { hit: Hit } | { searchMore: true }>;

export const isChoice = (row: Row): row is Choice => 'hit' in row || 'searchMore' in row;

export function heightOf(row: Row) {
  if ('title' in row) return 36;
  if ('line' in row) return 32;
  return 'hit' in row && row.hit.kind === 'message' ? 36 : 56;
}

export const rowsOf = (kind: FoundKind, items: readonly Findings[FoundKind][] = []): Row[] =>
  items.map(item => ({ key: `${kind}_${item.id}`, hit: { kind, item } as Hit }));

const LONGEST = 300;

/**
 * The part of a long text that contains the keyword, so that it is visible in one line. `lead` is the number of
 * characters before the keyword.
 */
export function excerptOf(text: string, keyword: string, lead = 10) {
  const place = text.toLowerCase().indexOf(keyword.toLowerCase());
  if (place <= 2 * lead) return text.slice(0, LONGEST).replace(/\s+/g, ' ');
  // Begins at a word, or at least not within a character.
  const before = text.slice(place - 2 * lead, place).replace(/\s+/g, ' ');
  const start = before.indexOf(' ') + 1 || lead;
  return `…${before.slice(start).replace(/^[\udc00-\udfff]/, '')}${text.slice(place, place + LONGEST).replace(/\s+/g, ' ')}`;
}

import type { Message } from '../../../shared/records';
import type { Findings, FoundKind } from '../../store/chat/search';

/** Something to open: of one of the searched kinds, or one message of a conversation that has several. */
export type Hit =
  { [Kind in FoundKind]: { kind: Kind; item: Findings[Kind] } }[FoundKind] | { kind: 'message'; item: Message };

/** What stands in a list of results, each with a height of its own. */
export type Row = { key: string } & (
  | { title: string }
  /** Leads to more, or says what keeps it from coming. */
  | { line: string; onPress?(): void }
  | { hit: Hit; isExpanded?: boolean }
  /** Hands the search over to the dialog that searches everything. */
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

/** The part of a long text that holds the keyword, for a line that ends where the row does. `lead` characters tell what it is about. */
export function excerptOf(text: string, keyword: string, lead = 10) {
  const place = text.toLowerCase().indexOf(keyword.toLowerCase());
  if (place <= 2 * lead) return text.slice(0, LONGEST).replace(/\s+/g, ' ');
  // Not from the middle of a word, nor of a character.
  const before = text.slice(place - 2 * lead, place).replace(/\s+/g, ' ');
  const start = before.indexOf(' ') + 1 || lead;
  return `…${before.slice(start).replace(/^[\udc00-\udfff]/, '')}${text.slice(place, place + LONGEST).replace(/\s+/g, ' ')}`;
}

import type { FoundKind, SearchAllResult } from '../../store/chat/search';
import type { TextLookup } from '../../texts';
import type { Section } from '../sections';
import { type Row, rowsOf } from './hits';

/** How many results of a kind are shown among the others. */
const FIRST = 3;

interface Options {
  text: TextLookup;
  /** The kinds of which all results are shown. */
  expanded?: ReadonlySet<FoundKind>;
  /** The line below a section with more results, of which `hidden` aren't shown. */
  lineOf(section: Section, hidden: number): { line: string; onPress(): void };
}

/** The best results of each kind, under its title. */
export const sectionRows = (
  sections: readonly Section[],
  found: SearchAllResult,
  { text, expanded, lineOf }: Options,
): Row[] =>
  sections.flatMap(section => {
    const { kind, title } = section;
    const rows = rowsOf(kind, found[kind]);
    if (!rows.length) return [];
    const shown = expanded?.has(kind) ? rows : rows.slice(0, FIRST);
    const line = rows.length > FIRST && { key: `${kind}-more`, ...lineOf(section, rows.length - shown.length) };
    return [{ key: kind, title: text(title) }, ...shown, ...(line ? [line] : [])];
  });

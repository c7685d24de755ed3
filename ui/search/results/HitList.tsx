import { type KeyboardEvent, type MouseEvent, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { SearchIcon } from '../../icons';
import type { Place } from '../../services/dialogs';
import { useText } from '../../texts';
import { useSpokenRow } from '../../widgets/useSpokenRow';
import { HitRow } from './HitRow';
import { type Choice, type Hit, heightOf, isChoice, type Row } from './hits';
import './results.css';

/** Lets a search field control the list by keys. */
export interface Walk {
  onKeyDown(event: KeyboardEvent): void;
  clearSelect(): void;
}

interface HitListProps {
  rows: readonly Row[];
  keyword: string;
  /** Whether all rows are of the same kind. */
  isOneKind?: boolean;
  walk: Ref<Walk>;
  onChoose(hit: Hit): void;
  onFace?(id: string, place: Place): void;
  onEnter?(hit: Hit): void;
  onSearchMore?(): void;
  /**
   * The key of the row that is highlighted until the user selects another one. The arrow keys still begin at the top.
   */
  defaultSelected?: string;
  /** The key of the row whose content is shown beside the list. */
  current?: string;
}

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

function SearchMore({ id, isSelected, onPress }: { id: string; isSelected: boolean; onPress?: () => void }) {
  const text = useText();
  return (
    <div className={`hit ${isSelected ? 'hit-selected' : ''}`}>
      <span className="row-picture hit-picture hit-more" aria-hidden>
        <SearchIcon width={20} height={20} color="--Ic08" />
      </span>
      <button type="button" id={id} tabIndex={-1} className="hit-choice" onClick={onPress}>
        <span className="hit-text">
          <span>{text('searchMoreContent')}</span>
          <small>{text('searchMoreContentHint')}</small>
        </span>
      </button>
    </div>
  );
}

/** A list of results of any kind, for arrow keys and pointer. Only the visible rows are drawn. */
export function HitList({ rows, keyword, isOneKind, walk, defaultSelected, current, ...on }: HitListProps) {
  const { onChoose, onFace, onEnter, onSearchMore } = on;
  const [selected, select] = useState<string>();
  const list = useRef<VirtuosoHandle>(null);
  const spoken = useSpokenRow(selected);
  const take = (row: Choice) => ('hit' in row ? onChoose(row.hit) : onSearchMore?.());

  useImperativeHandle(walk, () => ({
    clearSelect: () => select(undefined),
    onKeyDown(event) {
      const { key, target, nativeEvent } = event;
      const step = STEPS[key];
      // Input methods and buttons handle these keys themselves.
      if (nativeEvent.isComposing || !(step || (key === 'Enter' && target instanceof HTMLInputElement))) return;
      event.preventDefault();
      const choices = rows.filter(isChoice);
      const place = choices.findIndex(({ key }) => key === selected);
      if (!step) return choices[place] && take(choices[place]);
      const next = choices[place + step];
      if (!next) return;
      select(next.key);
      // Otherwise Enter would press the button that has the keyboard.
      if (target instanceof HTMLButtonElement) target.closest('[role=dialog]')?.querySelector('input')?.focus();
      // For the first row, the heading above it is scrolled into view, too.
      list.current?.scrollIntoView({ index: next === choices[0] ? 0 : rows.indexOf(next) });
    },
  }));

  const draw = (row: Row) => {
    if ('title' in row) return <h4 className="rows-title">{row.title}</h4>;
    if ('line' in row)
      return (
        <button type="button" tabIndex={-1} className="hit-line" disabled={!row.onPress} onClick={row.onPress}>
          {row.line}
        </button>
      );
    const isSelected = row.key === (selected ?? defaultSelected);
    if ('searchMore' in row)
      return <SearchMore id={spoken.idOf(row.key)} isSelected={isSelected} onPress={onSearchMore} />;
    const { hit, isExpanded } = row;
    const showFace = ({ clientX: x, clientY: y }: MouseEvent) => onFace?.(hit.item.id, { x, y });
    return (
      <HitRow
        id={spoken.idOf(row.key)}
        hit={hit}
        keyword={keyword}
        isOneKind={isOneKind}
        isSelected={isSelected}
        isCurrent={row.key === current}
        isExpanded={isExpanded}
        onChoose={() => take(row)}
        onFace={onFace && showFace}
        onEnter={onEnter && (() => onEnter(hit))}
      />
    );
  };
  return (
    <Virtuoso
      ref={list}
      id={spoken.list}
      className="hits"
      tabIndex={-1} // the focus stays in the search field, or skips the list
      data={rows}
      initialItemCount={Math.min(rows.length, 16)}
      defaultItemHeight={56}
      increaseViewportBy={280}
      computeItemKey={(_, { key }) => key}
      itemContent={(_, row) => (
        // Reacts to moves only, because rows that are scrolled under a resting pointer aren't pointed at.
        // biome-ignore lint/a11y/noStaticElementInteractions: what can be done is in its buttons
        <div
          style={{ height: heightOf(row) }}
          onMouseMove={isChoice(row) && row.key !== selected ? () => select(row.key) : undefined}
        >
          {draw(row)}
        </div>
      )}
    />
  );
}

import { Checkbox, type InputRef } from 'antd';
import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { type MessageKey, type TextLookup, useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { SearchInput } from '../../widgets/SearchInput';
import { useKeysAhead } from '../../widgets/useKeysAhead';
import { useSpokenRow } from '../../widgets/useSpokenRow';
import { useChoice } from '../editor';
import type { Target } from './targets';
import { type Section, useTargets } from './useTargets';

/** How many results of each section are shown at first. */
const FIRST = 3;

type Row = { heading: string } | { target: Target } | { toggle: MessageKey; name: string };
const keyOf = (row: Row) => ('target' in row ? row.target.key : 'toggle' in row ? row.toggle : row.heading);

function rowsOf({ title, targets }: Section, opened: readonly MessageKey[], text: TextLookup): Row[] {
  if (!targets.length) return [];
  const isSearch = title !== 'recentChats';
  const isOpen = !isSearch || opened.includes(title);
  const shown = isOpen ? targets : targets.slice(0, FIRST);
  const name = isOpen ? text('collapse') : text('showMore') + text(title);
  return [
    { heading: text(title) },
    ...shown.map(target => ({ target })),
    ...(isSearch && targets.length > FIRST ? [{ toggle: title, name }] : []),
  ];
}

/**
 * Whether Enter may choose this target. A search also finds groups by their members, and a group without a name is
 * called by theirs. Then the person is meant.
 */
const isMeant = ({ name, channel }: Target, keyword: string) =>
  !keyword || !channel || (name.toLowerCase().includes(keyword) && !name.includes('、'));

/** Lists people and conversations to forward to. They can be searched and selected with the keys alone. */
export function TargetList({ chosen, onToggle }: { chosen: readonly Target[]; onToggle(target: Target): void }) {
  const text = useText();
  const [keyword, setKeyword] = useState('');
  const [opened, setOpened] = useState<readonly MessageKey[]>([]);
  const list = useRef<VirtuosoHandle>(null);
  const search = useRef<InputRef>(null);

  const { sections, isCurrent, retry } = useTargets(keyword);
  const rows = useMemo(() => sections.flatMap(section => rowsOf(section, opened, text)), [sections, opened, text]);
  const take = (row: Row) => {
    if ('target' in row && !row.target.isDisabled) {
      onToggle(row.target);
      search.current?.select(); // so that the next name takes the place of this one
    }
    if ('toggle' in row)
      setOpened(opened.includes(row.toggle) ? opened.filter(one => one !== row.toggle) : [...opened, row.toggle]);
  };
  const choices = useMemo(() => (isCurrent ? rows.filter(row => !('heading' in row)) : []), [isCurrent, rows]);
  const best = choices.findIndex(row => 'target' in row && isMeant(row.target, keyword.trim().toLowerCase()));
  const choice = useChoice(choices, keyword, take, undefined, Math.max(best, 0));
  const keys = useKeysAhead(isCurrent, (_: 'Enter') => {
    const row = choices[choice.list.selected];
    if (row) take(row);
  });
  const active = rows.indexOf(choices[choice.list.selected] as Row);
  useLayoutEffect(() => list.current?.scrollIntoView({ index: active }), [active]);
  const spoken = useSpokenRow(rows[active] && keyOf(rows[active]));

  const drawRow = (row: Row, index: number) => {
    if ('heading' in row) return <h4 className="rows-title">{row.heading}</h4>;
    const mark = index === active ? 'target-active' : '';
    const id = spoken.idOf(keyOf(row));
    if ('toggle' in row)
      return (
        <button type="button" id={id} className={`target-toggle ${mark}`} tabIndex={-1} onClick={() => take(row)}>
          {row.name}
        </button>
      );
    const { key, name, detail, picture, isDisabled } = row.target;
    return (
      <Checkbox
        id={id}
        className={`target-row ${mark}`}
        tabIndex={-1}
        disabled={isDisabled}
        checked={chosen.some(target => target.key === key)}
        onChange={() => take(row)}
      >
        <span className="row-picture" aria-hidden>
          {picture}
        </span>
        <span className="target-name" title={name}>
          <bdi>{name}</bdi>
          {detail && <small>{detail}</small>}
        </span>
      </Checkbox>
    );
  };

  return (
    <div
      className="forward-from"
      onKeyDownCapture={(event: KeyboardEvent) => {
        const isAhead = event.key === 'Enter' && !event.nativeEvent.isComposing && !isCurrent;
        if (isAhead) keys.press('Enter');
        if (isAhead || choice.onKey(event.nativeEvent)) event.preventDefault();
      }}
    >
      <SearchInput
        setInputRef={search}
        onChange={typed => {
          keys.forget();
          setKeyword(typed);
        }}
      />
      <ListFaces
        state={retry ? 'error' : 'success'}
        isEmpty={!rows.length}
        emptyText={text('noResultsYet')}
        onRetry={retry}
      >
        <Virtuoso
          ref={list}
          id={spoken.list}
          tabIndex={-1} // the keyboard stays in the search field: Enter here would undo the last choice
          style={{ height: 400 }}
          data={rows}
          initialItemCount={Math.min(rows.length, 8)}
          itemContent={(index, row) => drawRow(row, index)}
        />
      </ListFaces>
    </div>
  );
}

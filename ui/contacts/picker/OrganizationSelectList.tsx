import { Checkbox } from 'antd';
import { type MouseEvent, useEffect, useMemo, useRef } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import type { DepartmentShort } from '../../../shared/records';
import { ArrowRightIcon, DepartmentIcon } from '../../icons';
import { useDirectoryName } from '../../services/people';
import { Avatar } from '../../widgets/Avatar';
import { HighlightText } from '../../widgets/HighlightText';
import { useSpokenRow } from '../../widgets/useSpokenRow';
import { type Choice, findNamesakes, keyOf, type Person, type Row } from './choices';

interface OrganizationSelectListProps {
  rows: readonly Row[];
  /** Marked in the names. */
  keyword: string;
  isTicked(row: Choice): boolean;
  isFixed(row: Choice): boolean;
  /** The key of the row that the keyboard is at. */
  cursor?: string;
  /** Departments are only there to be opened. */
  hasPeopleOnly?: boolean;
  hasPaths?: boolean;
  onToggle(row: Choice): void;
  onOpen?(dept: DepartmentShort): void;
  /** Without it a click on a face ticks, like one beside it. */
  onFace?(person: Person, event: MouseEvent): void;
}

/** A person, or a department without one, as pickers show them. */
export const ChoicePicture = ({ person, onClick }: { person?: Person; onClick?(event: MouseEvent): void }) => (
  <span className="row-picture choice-picture" aria-hidden={!onClick}>
    {person ? (
      <Avatar userId={person.id} username={person.name ?? ''} onClick={onClick ?? null} />
    ) : (
      <DepartmentIcon width={20} height={20} color="--Ic04" isPointer={false} />
    )}
  </span>
);

interface PersonTextProps {
  person: Person;
  keyword?: string;
  /** Names that say too little beside the others: the account tells these people apart. */
  namesakes: ReadonlySet<string>;
  /** Where a hit is stands below, in place of what they are there. */
  hasPath?: boolean;
}

/** Name, account where the name alone isn't enough, and department; below them what the person is there. */
export function PersonText({ person, keyword, namesakes, hasPath }: PersonTextProps) {
  const nameOf = useDirectoryName();
  const name = nameOf(person);
  const account = namesakes.has(name) && person.code;
  const { org_name, org_name_global, office, fullPathDep } = person;
  const department = nameOf({ name: org_name, name_global: org_name_global });
  const path = fullPathDep?.slice(1).map(nameOf).join(' - '); // everybody is below the company
  const line = hasPath ? path : office;
  return (
    <span className="choice-text" title={[name, account, path || department].filter(Boolean).join(' | ')}>
      <span>
        <HighlightText text={name} keyword={keyword} />
        <small>{[account, department].map(fact => fact && ` | ${fact}`)}</small>
      </span>
      {line && <small>{line}</small>}
    </span>
  );
}

/** A department's people and sub-departments, a group's members, or hits: those in view alone are drawn. */
export function OrganizationSelectList(props: OrganizationSelectListProps) {
  const { rows, keyword, cursor, isTicked, isFixed, hasPeopleOnly, hasPaths, onToggle, onOpen, onFace } = props;
  const nameOf = useDirectoryName();
  const list = useRef<VirtuosoHandle>(null);
  const namesakes = useMemo(() => findNamesakes(rows, nameOf), [rows, nameOf]);
  const spoken = useSpokenRow(cursor);
  const place = rows.findIndex(row => keyOf(row) === cursor);
  useEffect(() => {
    if (place >= 0) list.current?.scrollIntoView({ index: place });
  }, [place]);

  const drawRow = (row: Row) => {
    if ('letter' in row) return <h4 className="rows-title choice-letter">{row.letter}</h4>;
    const mark = keyOf(row) === cursor ? 'choice-active' : '';
    const id = spoken.idOf(keyOf(row));
    const tick = { checked: isTicked(row), disabled: isFixed(row), tabIndex: -1, onChange: () => onToggle(row) };
    if ('person' in row)
      return (
        <Checkbox id={id} className={`choice-row ${mark}`} {...tick}>
          <ChoicePicture person={row.person} onClick={onFace && (event => onFace(row.person, event))} />
          <PersonText person={row.person} keyword={keyword} namesakes={namesakes} hasPath={hasPaths} />
        </Checkbox>
      );
    const name = nameOf(row.dept);
    return (
      <div className={`choice-row ${mark}`}>
        {!hasPeopleOnly && <Checkbox id={id} aria-label={name} {...tick} />}
        <button
          type="button"
          id={hasPeopleOnly ? id : undefined}
          tabIndex={-1}
          className="choice-dept"
          disabled={tick.checked}
          onClick={() => onOpen?.(row.dept)}
        >
          <ChoicePicture />
          <span className="choice-text" title={name}>
            {name}
          </span>
          <ArrowRightIcon width={16} height={16} color="--Ic07" isPointer={false} />
        </button>
      </div>
    );
  };

  return (
    <Virtuoso
      ref={list}
      id={spoken.list}
      style={{ height: '100%' }}
      data={rows}
      computeItemKey={(_, row) => keyOf(row)}
      increaseViewportBy={520}
      initialItemCount={Math.min(rows.length, 12)}
      itemContent={(_, row) => drawRow(row)}
    />
  );
}

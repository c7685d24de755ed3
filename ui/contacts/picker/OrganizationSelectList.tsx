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
  /** Highlighted in the names. */
  keyword: string;
  isTicked(row: Choice): boolean;
  isFixed(row: Choice): boolean;
  /** The key of the row that the arrow keys have reached. */
  cursor?: string;
  /** Set if only people can be chosen: a click on a department opens it. */
  hasPeopleOnly?: boolean;
  hasPaths?: boolean;
  onToggle(row: Choice): void;
  onOpen?(dept: DepartmentShort): void;
  /** Called for clicks on a person's picture. If missing, these select the person. */
  onFace?(person: Person, event: MouseEvent): void;
}

/** The picture of a person; without one, that of a department. */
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
  /** Names that several of the people have. Their account names are shown, too. */
  namesakes: ReadonlySet<string>;
  /** Shows the departments of a search result, instead of the person's position. */
  hasPath?: boolean;
}

/** A person's name and department, with the account name if others have the same name. Below it is their position. */
export function PersonText({ person, keyword, namesakes, hasPath }: PersonTextProps) {
  const nameOf = useDirectoryName();
  const name = nameOf(person);
  const account = namesakes.has(name) && person.code;
  const { org_name, org_name_global, office, fullPathDep } = person;
  const department = nameOf({ name: org_name, name_global: org_name_global });
  const path = fullPathDep?.slice(1).map(nameOf).join(' - '); // the company is left out, since everybody belongs to it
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

/** The people and departments to choose from. Only the visible rows are drawn. */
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

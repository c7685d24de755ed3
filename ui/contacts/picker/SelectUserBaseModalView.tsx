import { Button, Checkbox, type InputRef } from 'antd';
import { type KeyboardEvent, type MouseEvent, useMemo, useRef, useState } from 'react';
import { openDialog, openDialogs } from '../../services/dialogs';
import { isCommand, isMac } from '../../services/utils/keyboard';
import { useText } from '../../texts';
import { BaseModal } from '../../widgets/BaseModal';
import { CloseButton } from '../../widgets/CloseButton';
import { ListFaces } from '../../widgets/ListFaces';
import { type SearchBox, SearchInput } from '../../widgets/SearchInput';
import { useKeysAhead } from '../../widgets/useKeysAhead';
import { useWork } from '../../widgets/useWork';
import { type Choice, type Choices, keyOf, type Person, type Row, toRows } from './choices';
import { OrganizationPathList } from './OrganizationPathList';
import { OrganizationSelectList } from './OrganizationSelectList';
import { SelectedContactsCarousel } from './SelectedContactsCarousel';
import { SelectedMembersView } from './SelectedMembersView';
import { TopDepartments } from './TopDepartments';
import './picker.css';

interface SelectUserBaseModalViewProps {
  choices: Choices;
  title: string;
  /** Replaces the title once somebody is chosen. */
  selectedTitle?: string;
  /** The ids of people who are selected and can't be removed. */
  fixed?: readonly string[];
  /** Only one person can be chosen, so there is no list of the chosen ones. */
  isSingle?: boolean;
  /** Only people can be chosen. They are shown in a row below the list, and the top departments to its left. */
  hasStrip?: boolean;
  /** Sorts people by the first letter of their name, under headings. */
  isLetterSort?: boolean;
  hasSelectAll?: boolean;
  /** The text of the confirm button; "OK" if missing. */
  confirmTitleOf?(chosen: readonly Choice[]): string;
  /** The confirm button is disabled until this has ended. */
  onConfirm(chosen: readonly Choice[]): unknown;
  onClose(): void;
}

const isChoice = (row: Row): row is Choice => !('letter' in row);

async function showCard({ id }: Person, { clientX: x, clientY: y }: MouseEvent) {
  const hasBegunChat = await openDialog('visitCard', { id, x, y });
  // The conversation is open now, so this dialog and those below it are closed.
  if (hasBegunChat) for (const dialog of openDialogs.get()) dialog.close();
}

/**
 * Lets the user choose people or, where possible, departments. The search field keeps the focus: the arrow keys move in
 * the list, Enter selects.
 */
export function SelectUserBaseModalView(props: SelectUserBaseModalViewProps) {
  const { choices, title, selectedTitle, fixed = [], isSingle, hasStrip, isLetterSort, onConfirm } = props;
  const close = () => props.onClose(); // called without the event
  const { path, open, keyword, state } = choices;
  const text = useText();
  const [chosen, setChosen] = useState<readonly Choice[]>([]);
  const [cursor, setCursor] = useState<string>();
  const searchBox = useRef<SearchBox>(null);
  const searchField = useRef<InputRef>(null);
  const hasPeopleOnly = isSingle || hasStrip;

  const { depts, people } = choices;
  const rows = useMemo(() => toRows({ depts, people }, isLetterSort), [depts, people, isLetterSort]);
  const fixedIds = useMemo(() => new Set(fixed), [fixed]);
  const chosenKeys = useMemo(() => new Set(chosen.map(keyOf)), [chosen]);
  const isFixed = (row: Choice) => 'person' in row && fixedIds.has(row.person.id);
  const isTicked = (row: Choice) => chosenKeys.has(keyOf(row)) || isFixed(row);

  const without = (rows: readonly Choice[]) => {
    const keys = new Set(rows.map(keyOf));
    return chosen.filter(one => !keys.has(keyOf(one)));
  };
  const toggle = (row: Choice) => {
    if (isFixed(row)) return;
    setCursor(keyOf(row));
    searchField.current?.select(); // so that the next name takes the place of this one
    if (chosenKeys.has(keyOf(row))) setChosen(without([row]));
    else setChosen(isSingle ? [row] : [...chosen, row]);
  };

  const shown = rows.filter(isChoice);
  const choosable = hasPeopleOnly ? shown.filter(row => 'person' in row) : shown;
  const free = choosable.filter(row => !isFixed(row));
  const areAllTicked = (keyword ? free : choosable).length > 0 && free.every(isTicked);
  const toggleAll = () => setChosen(areAllTicked ? without(free) : [...without(free), ...free]);

  const openDept: typeof open = dept => {
    setCursor(undefined);
    open?.(dept);
  };
  const [isWorking, work] = useWork(onConfirm);
  const confirm = () => void (chosen.length && work(chosen));
  const move = (step: number) => {
    const place = shown.findIndex(row => keyOf(row) === cursor);
    const next = shown[place < 0 ? 0 : Math.min(Math.max(place + step, 0), shown.length - 1)];
    setCursor(next && keyOf(next));
  };
  const take = () => {
    const row = cursor === undefined ? shown[0] : shown.find(row => keyOf(row) === cursor);
    if (!row) return;
    if (hasPeopleOnly && 'dept' in row) openDept(row.dept);
    // Pressing Enter twice after a search must not remove the person again.
    else if (!(isSingle && open && isTicked(row))) toggle(row);
  };
  const keys = useKeysAhead(!choices.isSearching, (key: 'take' | 'confirm') => (key === 'take' ? take() : confirm()));
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, nativeEvent } = event;
    if (nativeEvent.isComposing) return;
    if (key === 'ArrowUp') move(-1);
    else if (key === 'ArrowDown') move(1);
    else if (key === 'Enter' && isCommand(event)) keys.press('confirm');
    else if (key === 'Enter') keys.press('take');
    else if (key !== 'Tab') return;
    event.preventDefault();
  };

  const departments = chosen.filter(row => 'dept' in row).length;
  const counts = [
    departments > 0 && text('departmentCount', { count: departments }),
    chosen.length > departments && text('userCount', { count: chosen.length - departments }),
  ].filter(Boolean);
  const heading = (
    <header className="picker-head">
      <h3>
        {(chosen.length > 0 && selectedTitle) || title}
        {!isSingle && chosen.length > 0 && (
          <small>
            （{text('selected')}
            {counts.join('，')}）
          </small>
        )}
      </h3>
      <CloseButton onClick={close} />
    </header>
  );
  const confirmButton = (
    <Button type="primary" disabled={!chosen.length} loading={isWorking} onClick={confirm}>
      {props.confirmTitleOf?.(chosen) ?? text('sure')}
      {!isSingle && `(${isMac ? '⌘' : 'Ctrl'}+Enter)`}
    </Button>
  );
  const buttons = (
    <footer className="picker-foot">
      <Button onClick={close}>{text('cancel')}</Button>
      {confirmButton}
    </footer>
  );

  return (
    <BaseModal isOpen className="picker" contentLabel={title} onEscape={close} onKeyDown={onKeyDown}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the box itself draws nothing */}
      <div
        className={isSingle ? 'picker-single' : hasStrip ? 'picker-strip' : 'picker-double'}
        onMouseDown={(event: MouseEvent<HTMLElement>) => {
          if (!(event.target as HTMLElement).closest('.search-input-box')) event.preventDefault();
        }}
      >
        {hasStrip && heading}
        {hasStrip && (
          <TopDepartments
            root={choices.root}
            current={path?.[1]?.id}
            onOpen={dept => {
              searchBox.current?.clearInput(); // otherwise the search's results would cover the department
              openDept(dept);
            }}
          />
        )}
        <section>
          {isSingle && heading}
          <SearchInput
            setRef={searchBox}
            setInputRef={searchField}
            onChange={typed => {
              setCursor(undefined);
              keys.forget();
              choices.search(typed);
            }}
          />
          {path && <OrganizationPathList path={path} onOpen={openDept} />}
          {props.hasSelectAll && (
            <Checkbox tabIndex={-1} checked={areAllTicked} onChange={toggleAll}>
              {text('selectAll')}
            </Checkbox>
          )}
          <div className="choice-box">
            <ListFaces
              state={state}
              isEmpty={!shown.length}
              emptyText={text('noResultsYet')}
              onRetry={choices.retry}
              height={52}
            >
              <OrganizationSelectList
                key={keyword || path?.at(-1)?.id}
                rows={rows}
                keyword={keyword}
                cursor={cursor}
                isTicked={isTicked}
                isFixed={isFixed}
                hasPeopleOnly={hasPeopleOnly}
                hasPaths={hasStrip}
                onToggle={toggle}
                onOpen={openDept}
                onFace={hasStrip ? showCard : undefined}
              />
            </ListFaces>
          </div>
          {isSingle && buttons}
        </section>
        {hasStrip && chosen.length > 0 && (
          <footer>
            <SelectedContactsCarousel chosen={chosen} onRemove={toggle} />
            {confirmButton}
          </footer>
        )}
        {!hasPeopleOnly && (
          <section>
            {heading}
            <SelectedMembersView chosen={chosen} onRemove={toggle} />
            {buttons}
          </section>
        )}
      </div>
    </BaseModal>
  );
}

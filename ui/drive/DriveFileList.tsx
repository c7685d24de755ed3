import { Checkbox } from 'antd';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { Virtuoso, VirtuosoGrid, type VirtuosoGridHandle, type VirtuosoHandle } from 'react-virtuoso';
import { DropdownCollapseIcon, DropdownExpandIcon } from '../icons';
import { useAppDispatch, useAppState } from '../store';
import {
  type DriveItem,
  type DriveOrder,
  isInSharedDisk,
  isMarkedBy,
  NEW_FOLDER,
  SHARED_DISKS,
  shownItems,
} from '../store/drive';
import { refreshVolume } from '../store/driveActions';
import { type MessageKey, useText } from '../texts';
import { ListFaces } from '../widgets/ListFaces';
import { useFocusInRows } from '../widgets/useFocusInRows';
import { walkRows } from '../widgets/walkButtons';
import { DriveRow } from './DriveRow';
import { NameRow } from './NameBox';
import { createFolder, renameItem } from './operations';
import { pictureOf } from './pictureOf';
import { useOwnText } from './texts';
import './DriveFileList.css';

const ROW_HEIGHT = 44;
/** How many rows are drawn before the height of the list is known. */
const FIRST_ROWS = 20;

interface ColumnProps {
  dimension: DriveOrder['dimension'];
  title: MessageKey;
  tip: MessageKey;
}

/** The heading of a column. A click sorts by it, and the next one reverses the order. */
function Column({ dimension, title, tip }: ColumnProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  const { sortOrder, fileSelections } = useAppState(({ drive }) => drive);
  const isSorted = sortOrder.dimension === dimension;
  const Arrow = sortOrder.asc ? DropdownCollapseIcon : DropdownExpandIcon;
  return (
    <button
      type="button"
      className={`drive-column drive-column-${dimension}`}
      title={text(tip)}
      disabled={fileSelections.size > 0}
      onClick={() => dispatch({ type: 'SORT_VOLUME_FILES', sortOrder: { dimension, asc: !sortOrder.asc } })}
    >
      {text(title)}
      {isSorted && <Arrow width={12} height={12} color="--Ic06" />}
    </button>
  );
}

function ListHead({ isListState }: { isListState: boolean }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const drive = useAppState(state => state.drive);
  const items = shownItems(drive);
  const { size } = drive.fileSelections;
  const isAllFilesChecked = size > 0 && size === items.length;
  const selectAll = () =>
    dispatch({ type: 'SELECT_FILE', fileSelections: new Set(isAllFilesChecked ? [] : items.map(({ id }) => id)) });
  return (
    <div className="drive-head">
      <div className="drive-row">
        {drive.volumeId !== SHARED_DISKS && (
          <Checkbox
            checked={isAllFilesChecked}
            indeterminate={size > 0 && !isAllFilesChecked}
            aria-label={text('selectAll')}
            onChange={selectAll}
          />
        )}
        <Column dimension="name" title="name" tip="sortByName" />
        {isListState && (
          <>
            {isInSharedDisk(drive) && <span className="drive-owner">{text('creator')}</span>}
            <Column dimension="lastUpdate" title="lastUpdatedTime" tip="sortByUpdate" />
            <Column dimension="size" title="size" tip="sortBySize" />
          </>
        )}
      </div>
    </div>
  );
}

/** The content of the open folder, or the shared disks. */
export function DriveFileList({ isListState }: { isListState: boolean }) {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const drive = useAppState(state => state.drive);
  const items = shownItems(drive);
  const isDiskList = drive.volumeId === SHARED_DISKS;
  const state = isDiskList ? drive.loaderState : drive.loaderFilesState;

  const renamed = items.find(({ id }) => id === drive.renamedId);

  const area = useRef<HTMLDivElement>(null);
  const list = useRef<VirtuosoHandle & VirtuosoGridHandle>(null);
  const marked = drive.marked ? items.findIndex(item => isMarkedBy(drive, item)) : -1;
  const latest = useRef(marked);
  latest.current = marked;
  // biome-ignore lint/correctness/useExhaustiveDependencies: it moves for each mark and for each new name, not with every new row
  useEffect(() => {
    const row = area.current?.querySelector('.is-marked');
    if (row) row.scrollIntoView({ block: 'nearest' });
    else if (latest.current >= 0) list.current?.scrollToIndex({ index: latest.current, align: 'center' });
  }, [drive.marked, drive.renamedId]);

  useFocusInRows(area, [drive.volumeId, drive.navpath, state, drive.renamedId].join(), marked >= 0);

  /** The arrow keys move between the check boxes, or between the names if the focus is on one. */
  const walk = (event: KeyboardEvent<HTMLElement>) => {
    const isInBox = document.activeElement?.matches('[type="checkbox"]');
    walkRows(event, '.drive-row', isInBox ? ['input'] : ['button.drive-name', 'input']);
  };

  const rows = {
    data: items,
    initialItemCount: Math.min(items.length - Math.max(marked, 0), FIRST_ROWS), // counted from the marked row
    initialTopMostItemIndex: marked > 0 ? { index: marked, align: 'center' as const } : 0,
    computeItemKey: (_: number, { id }: DriveItem) => id,
    itemContent: (_: number, item: DriveItem) => <DriveRow item={item} />,
  };
  return (
    <div className={`drive-files ${isInSharedDisk(drive) ? 'has-owners' : ''}`}>
      <ListHead isListState={isListState} />
      {drive.renamedId === NEW_FOLDER && (
        <NameRow kind="folder" name={text('newFolder')} onConfirm={name => dispatch(createFolder(name))} />
      )}
      {renamed && (
        <NameRow
          key={renamed.id}
          kind={pictureOf(renamed)}
          name={renamed.name}
          isFile={renamed.type === 'regular'}
          onConfirm={name => dispatch(renameItem(renamed, name))}
        />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the rows hold buttons and boxes */}
      <div className="drive-rows" ref={area} tabIndex={-1} onKeyDown={walk}>
        <ListFaces
          state={state}
          isEmpty={!items.length || state === 'error'}
          emptyText={ownText(isDiskList ? 'noDisks' : drive.privileges.canWrite ? 'emptyFolder' : 'noFiles')}
          failedText={text('loadFailed')}
          onRetry={() => void dispatch(refreshVolume())}
          height={ROW_HEIGHT}
        >
          {isListState ? (
            <Virtuoso ref={list} fixedItemHeight={ROW_HEIGHT} increaseViewportBy={10 * ROW_HEIGHT} {...rows} />
          ) : (
            <VirtuosoGrid ref={list} listClassName="drive-tiles" increaseViewportBy={400} {...rows} />
          )}
        </ListFaces>
      </div>
    </div>
  );
}

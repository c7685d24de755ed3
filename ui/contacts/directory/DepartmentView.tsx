import { useRef } from 'react';
import { Virtuoso } from 'react-virtuoso';
import type { DepartmentShort } from '../../../shared/records';
import { ArrowRightIcon, DepartmentIcon } from '../../icons';
import { useDirectoryName } from '../../services/people';
import { useAppDispatch, useAppState } from '../../store';
import { contactsLoad, initContactsDB } from '../../store/contactsActions';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { useFocusInRows } from '../../widgets/useFocusInRows';
import { walkRows } from '../../widgets/walkButtons';
import { OrganizationPathList } from '../picker/OrganizationPathList';
import { PersonRow } from './PersonRow';

/** The height of every row in the contacts, in pixels. */
export const ROW = 68;

function DepartmentRow({ dept, onOpen }: { dept: DepartmentShort; onOpen(): void }) {
  const name = useDirectoryName()(dept);
  return (
    <button type="button" className="row-button directory-row" title={name} onClick={onOpen}>
      <span className="row-picture directory-picture" aria-hidden>
        <DepartmentIcon width={24} height={24} color="--Ic04" isPointer={false} />
      </span>
      <span className="directory-text">
        <span className="directory-name">{name}</span>
      </span>
      <ArrowRightIcon width={16} height={16} color="--Ic07" isPointer={false} />
    </button>
  );
}

/** The departments and people in a department. */
export function DepartmentView() {
  const text = useText();
  const dispatch = useAppDispatch();
  const {
    openedDepts: path,
    shownDepts,
    shownUsers,
    initState,
    contactDetailLoadState,
  } = useAppState(({ contacts }) => contacts);
  const hasFailed = initState === 'error' || (initState === 'success' && contactDetailLoadState === 'error');
  const rows = [...shownDepts.map(dept => ({ dept })), ...shownUsers.map(person => ({ person }))];
  const list = useRef<HTMLDivElement>(null);
  useFocusInRows(list, path);
  const open = ({ id }: DepartmentShort) => {
    if (id !== path.at(-1)?.id) void dispatch(contactsLoad(id));
  };
  return (
    <div className="directory-page">
      {path.length > 0 && (
        <header className="page-head">
          <OrganizationPathList path={path} onOpen={open} />
        </header>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the rows are buttons */}
      <div className="directory-rows" ref={list} onKeyDown={walkRows}>
        <ListFaces
          state={path.length ? 'success' : hasFailed ? 'error' : 'start'}
          isEmpty={!rows.length}
          emptyText={text('noResultsYet')}
          onRetry={() => void dispatch(initState === 'error' ? initContactsDB() : contactsLoad())}
          height={ROW}
        >
          <Virtuoso
            key={path.at(-1)?.id}
            data={rows}
            fixedItemHeight={ROW}
            initialItemCount={Math.min(rows.length, 12)}
            itemContent={(_, row) =>
              'dept' in row ? (
                <DepartmentRow dept={row.dept} onOpen={() => open(row.dept)} />
              ) : (
                <PersonRow person={row.person} />
              )
            }
          />
        </ListFaces>
      </div>
    </div>
  );
}

import type { DepartmentShort } from '../../../shared/records';
import { DepartmentIcon, DropdownExpandIcon } from '../../icons';
import { database } from '../../services/database';
import { useDirectoryName } from '../../services/people';
import { useLoaded } from '../../services/useLoaded';

interface TopDepartmentsProps {
  /** The company; undefined while it is being loaded. */
  root?: DepartmentShort;
  /** The id of the top department that contains the shown one. */
  current?: string;
  onOpen(dept: DepartmentShort): void;
}

/** The company and the departments directly below it. */
export function TopDepartments({ root, current, onOpen }: TopDepartmentsProps) {
  const nameOf = useDirectoryName();
  const id = root?.id;
  const depts = useLoaded(() => (id ? database.query('findDeptsByParentId', { parentId: id }) : undefined), [id]) ?? [];
  return (
    <details className="top-departments" open>
      <summary className="row-button" tabIndex={-1} title={nameOf(root)}>
        <DepartmentIcon width={20} height={20} color="--Ic04" />
        <span>{nameOf(root)}</span>
        <DropdownExpandIcon width={12} height={12} color="--Ic07" />
      </summary>
      {depts.map(dept => (
        <button
          key={dept.id}
          type="button"
          tabIndex={-1}
          className="row-button top-department"
          title={nameOf(dept)}
          aria-current={dept.id === current}
          onClick={() => onOpen(dept)}
        >
          <span>{nameOf(dept)}</span>
        </button>
      ))}
    </details>
  );
}

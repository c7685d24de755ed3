import type { DepartmentShort } from '../../../shared/records';
import { ArrowRightIcon } from '../../icons';
import { useDirectoryName } from '../../services/people';

/** The departments above the one that is shown. A click leads to each of them. */
export function OrganizationPathList({
  path,
  onOpen,
}: {
  path: readonly DepartmentShort[];
  onOpen(dept: DepartmentShort): void;
}) {
  const nameOf = useDirectoryName();
  return (
    <nav className="choice-path">
      {path.map(dept => (
        <button type="button" key={dept.id} onClick={() => onOpen(dept)}>
          {nameOf(dept)}
          <ArrowRightIcon width={12} height={12} color="--Ic07" isPointer={false} />
        </button>
      ))}
    </nav>
  );
}

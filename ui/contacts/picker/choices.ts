import type { ContactWithOrg, DepartmentShort } from '../../../shared/records';
import { alike } from '../../services/people';
import { dataLetterSort } from '../../services/utils/members';

/** A person to choose. Some fields depend on where the person was found. */
export type Person = Pick<ContactWithOrg, 'id' | 'name' | 'name_global'> &
  Partial<Pick<ContactWithOrg, 'code' | 'office' | 'org_name' | 'org_name_global' | 'pinyin'>> & {
    /** For search results: the departments from the company down to the person's. */
    fullPathDep?: readonly DepartmentShort[];
  };

export type Choice = { person: Person } | { dept: DepartmentShort };
export type Row = Choice | { letter: string };

/** Departments and people may have the same ids, so their keys differ. */
export function keyOf(row: Row) {
  if ('letter' in row) return `letter-${row.letter}`;
  return 'dept' in row ? `dept-${row.dept.id}` : row.person.id;
}

/**
 * What can be chosen at the moment: the content of a department, the members of a group, or the results of a search.
 */
export interface Choices {
  depts: readonly DepartmentShort[];
  people: readonly Person[];
  /** "start" as long as there is nothing to show. */
  state: 'start' | 'success' | 'error';
  retry?(): void;
  /** The keyword of the search whose results are shown; empty without a search. */
  keyword: string;
  /** Set while a search is under way: the shown rows are still the earlier ones. */
  isSearching?: boolean;
  search(keyword: string): void;
  /** The departments from the company down to the one that is shown. */
  path?: readonly DepartmentShort[];
  /** Only for the directory: the company, and a function that shows a department. */
  root?: DepartmentShort;
  open?(dept: DepartmentShort): void;
}

export function toRows({ depts, people }: Pick<Choices, 'depts' | 'people'>, isLetterSort?: boolean): Row[] {
  const groups = isLetterSort ? dataLetterSort([...people], 'pinyin') : [{ letter: '', list: people }];
  return [
    ...depts.map(dept => ({ dept })),
    ...groups.flatMap(({ letter, list }) => [
      ...(letter && list.length ? [{ letter }] : []),
      ...list.map(person => ({ person })),
    ]),
  ];
}

/** The names that several of the people have, in the window's language. */
export function findNamesakes(rows: readonly Row[], nameOf: (person: Person) => string): ReadonlySet<string> {
  const names = rows.flatMap(row => ('person' in row ? nameOf(row.person) : []));
  return new Set(alike(names, name => name));
}

import type { ContactWithOrg, DepartmentShort } from '../../../shared/records';
import { alike } from '../../services/people';
import { dataLetterSort } from '../../services/utils/members';

/** Somebody to choose; how much is known of them depends on where they were found. */
export type Person = Pick<ContactWithOrg, 'id' | 'name' | 'name_global'> &
  Partial<Pick<ContactWithOrg, 'code' | 'office' | 'org_name' | 'org_name_global' | 'pinyin'>> & {
    /** Where a search has found them, from the company down. */
    fullPathDep?: readonly DepartmentShort[];
  };

export type Choice = { person: Person } | { dept: DepartmentShort };
export type Row = Choice | { letter: string };

/** Departments and people may have the same ids. */
export function keyOf(row: Row) {
  if ('letter' in row) return `letter-${row.letter}`;
  return 'dept' in row ? `dept-${row.dept.id}` : row.person.id;
}

/** What can be chosen now: a department of the directory, the members of a group, or what a search has found there. */
export interface Choices {
  depts: readonly DepartmentShort[];
  people: readonly Person[];
  /** "start" while nothing can be shown yet. */
  state: 'start' | 'success' | 'error';
  retry?(): void;
  /** Of the search that has found them; empty where none was asked for. */
  keyword: string;
  /** A search is asked for and not answered yet: what is shown isn't what is wanted. */
  isSearching?: boolean;
  search(keyword: string): void;
  /** From the company down to the department shown, while one is. */
  path?: readonly DepartmentShort[];
  /** Both of the directory alone: its top, and the way to any department. */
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

/** Names that more than one of the people have, as the window shows them. */
export function findNamesakes(rows: readonly Row[], nameOf: (person: Person) => string): ReadonlySet<string> {
  const names = rows.flatMap(row => ('person' in row ? nameOf(row.person) : []));
  return new Set(alike(names, name => name));
}

/*
 * Feeds the picker from two loads, one for the opened department and one for the typed text. The
 * department is shown until hits or an error for a search are there, and again once the text is
 * cleared. Both cases give the same `Choices`, with `open` and `search` to move on.
 */
import { useEffect, useState } from 'react';
import type { ContactHit, DepartmentShort } from '../../../shared/records';
import { ContactsService } from '../../services/people';
import { UsageStatistics } from '../../services/usageStatistics';
import { useLoading } from '../../services/useLoaded';
import { pause } from '../../services/utils/waiting';
import { readDepartment, readOwnDepartment } from '../../store/contactsActions';
import type { Choices, Person } from './choices';

/** The search begins this long after the last key. */
const PAUSE_MS = 200;

const withPath = async (person: ContactHit): Promise<Person> => ({
  ...person,
  fullPathDep: await ContactsService.findFullPathDepts(person.org_id),
});

/**
 * Offers the whole directory, one department at a time, beginning with the user's own. Searches find people everywhere.
 */
export function useDirectoryChoices(): Choices {
  useEffect(() => UsageStatistics.sendPv({ functionID: 'contactModal', functionType: 'native://contact' }), []);
  const [dept, open] = useState<DepartmentShort>();
  const level = useLoading(() => (dept ? readDepartment(dept.id) : readOwnDepartment()), [dept]);

  const [typed, search] = useState('');
  // Blanks alone count as no search; other text is kept untrimmed.
  const wanted = typed.trim() && typed;
  const hits = useLoading(
    async signal => {
      if (wanted) await pause(PAUSE_MS);
      // Without the check of the signal, every key would lead to a query once its pause was over.
      if (!wanted || signal.aborted) return undefined;
      const people = (await ContactsService.find(wanted)) ?? [];
      return { keyword: wanted, people: await Promise.all(people.map(withPath)) };
    },
    [wanted],
  );

  const common = { search, open, root: level.loaded?.rootDept, isSearching: hits.state === 'start' };
  if (wanted && (hits.loaded || hits.state === 'error')) {
    // The keyword comes with its hits, so it fits the people shown even when the user has typed
    // on.
    const { keyword, people } = hits.loaded ?? { keyword: wanted, people: [] };
    return { ...common, keyword, people, depts: [], state: hits.state, retry: hits.retry };
  }
  const { depts = [], contacts = [], openedDepts: path } = level.loaded ?? {};
  return { ...common, keyword: '', depts, people: contacts, path, state: level.state, retry: level.retry };
}

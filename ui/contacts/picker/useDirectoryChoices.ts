import { useEffect, useState } from 'react';
import type { ContactHit, DepartmentShort } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ContactsService } from '../../services/people';
import { UsageStatistics } from '../../services/usageStatistics';
import { useLoaded } from '../../services/useLoaded';
import { pause } from '../../services/utils/waiting';
import { readDepartment, readOwnDepartment } from '../../store/contactsActions';
import type { Choices, Person } from './choices';

/** The search begins this long after the last key. */
const PAUSE_MS = 200;

const withPath = async (person: ContactHit): Promise<Person> => ({
  ...person,
  fullPathDep: await ContactsService.findFullPathDepts(person.org_id),
});

type Level = Pick<Choices, 'state'> & Partial<Awaited<ReturnType<typeof readDepartment>>>;

/**
 * Offers the whole directory, one department at a time, beginning with the user's own. Searches find people everywhere.
 */
export function useDirectoryChoices(): Choices {
  useEffect(() => UsageStatistics.sendPv({ functionID: 'contactModal', functionType: 'native://contact' }), []);
  const [dept, open] = useState<DepartmentShort>();
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt reads the same department again
  const loaded = useLoaded(async (): Promise<Level> => {
    try {
      return { ...(await (dept ? readDepartment(dept.id) : readOwnDepartment())), state: 'success' };
    } catch (error) {
      logger.error('loadContactsList', error);
      return { state: 'error' };
    }
  }, [dept, attempt]);
  const level = loaded ?? { state: 'start' };

  const [typed, search] = useState('');
  const wanted = typed.trim() && typed;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt looks for the same again
  const hits = useLoaded(
    async signal => {
      if (wanted) await pause(PAUSE_MS);
      if (!wanted || signal.aborted) return undefined;
      try {
        const people = (await ContactsService.find(wanted)) ?? [];
        return { keyword: wanted, people: await Promise.all(people.map(withPath)), state: 'success' } as const;
      } catch (error) {
        logger.error('searchContacts', error);
        return { keyword: wanted, people: [], state: 'error' } as const;
      }
    },
    [wanted, attempt],
  );

  const common = { search, open, root: level.rootDept, isSearching: wanted !== (hits?.keyword ?? '') };
  const retry = () => setAttempt(attempt + 1);
  if (wanted && hits) return { ...common, ...hits, depts: [], retry };
  const { state, depts = [], contacts = [], openedDepts: path } = level;
  return { ...common, keyword: '', depts, people: contacts, path, state, retry };
}

import { useEffect, useMemo, useState } from 'react';
import { logger } from '../../services/logger';
import { ContactsService } from '../../services/people';
import { getSearchGroupMembers } from '../../services/utils/members';
import type { Choices, Person } from './choices';

/** People of a group, as they were when the picker was opened; those whom the directory doesn't know are left out. */
export function useMemberChoices(ids: readonly string[]): Choices {
  const [asked] = useState(ids);
  const [members, setMembers] = useState<Person[]>();
  const [hasFailed, setFailed] = useState(false);
  const [keyword, search] = useState('');
  useEffect(() => {
    ContactsService.findByids(...asked)
      .then(setMembers)
      .catch(error => {
        logger.error('the members could not be read', error);
        setFailed(true);
      });
  }, [asked]);
  const people = useMemo(() => (keyword ? getSearchGroupMembers(members, keyword) : members) ?? [], [members, keyword]);
  const state = hasFailed ? 'error' : members ? 'success' : 'start';
  return { depts: [], people, state, keyword, search };
}

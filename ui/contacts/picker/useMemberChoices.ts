import { useMemo, useState } from 'react';
import { ContactsService } from '../../services/people';
import { useLoading } from '../../services/useLoaded';
import { getSearchGroupMembers } from '../../services/utils/members';
import type { Choices } from './choices';

/**
 * Offers the members of a group as they were when the dialog was opened. Those who aren't in the directory are left
 * out.
 */
export function useMemberChoices(ids: readonly string[]): Choices {
  const [asked] = useState(ids);
  const { loaded: members, state } = useLoading(() => ContactsService.findByIds(...asked), [asked]);
  const [keyword, search] = useState('');
  const people = useMemo(() => (keyword ? getSearchGroupMembers(members, keyword) : members) ?? [], [members, keyword]);
  return { depts: [], people, state, keyword, search };
}

import { useMemo } from 'react';
import { useSession } from '../../services/session';
import { type MemberDisplayItem, useAppState } from '../../store';

const NOBODY: readonly MemberDisplayItem[] = [];

/** The others in the open group, after the entry that means all of it; nobody between two people. */
export function useMembers() {
  const me = useSession(({ profile }) => String(profile?.id));
  const members = useAppState(({ chat }) => (chat.activeChannel?.type === 'GROUP' ? chat.membersDisplay : undefined));
  return useMemo(() => members?.filter(({ id }) => id !== me) ?? NOBODY, [members, me]);
}

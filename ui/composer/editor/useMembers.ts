import { useMemo } from 'react';
import { useSession } from '../../services/session';
import { type MemberDisplayItem, useAppState } from '../../store';
import { useLocale } from '../../texts';

const NOBODY: readonly MemberDisplayItem[] = [];

/** The others in the open group by their names in the window's language, after the entry that means all of it. */
export function useMembers() {
  const me = useSession(({ profile }) => String(profile?.id));
  const members = useAppState(({ chat }) => (chat.activeChannel?.type === 'GROUP' ? chat.membersDisplay : undefined));
  const isEnglish = useLocale() === 'en-US';
  return useMemo(() => {
    const others = members?.filter(({ id }) => id !== me) ?? NOBODY;
    return isEnglish ? others.map(member => ({ ...member, display: member.name_global || member.display })) : others;
  }, [members, me, isEnglish]);
}

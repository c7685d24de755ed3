import { useMemo } from 'react';
import { nameIn } from '../../services/people';
import { useSession } from '../../services/session';
import { type MemberDisplayItem, useAppState } from '../../store';
import { useLocale } from '../../texts';

const NOBODY: readonly MemberDisplayItem[] = [];

/**
 * The other members of the open group, by their names in the window's language. The first entry stands for all members.
 * They are found by all of their `names`.
 */
export function useMembers() {
  const me = useSession(({ profile }) => String(profile?.id));
  const members = useAppState(({ chat }) => (chat.activeChannel?.type === 'GROUP' ? chat.membersDisplay : undefined));
  const locale = useLocale();
  return useMemo(() => {
    const others = members?.filter(({ id }) => id !== me) ?? NOBODY;
    const nameOf = ({ display: name, name_global = null }: MemberDisplayItem) => nameIn(locale, { name, name_global });
    return others.map(member => ({
      ...member,
      display: nameOf(member) || member.display,
      names: [member.display, member.name_global ?? ''],
    }));
  }, [members, me, locale]);
}

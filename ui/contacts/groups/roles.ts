import { getUid } from '../../services/session';
import type { ActiveChannel } from '../../store';

/** The user's role in a group. Its owner counts as a manager, like the administrators. */
export function roleOf({ owner, administrators = [] }: Pick<ActiveChannel, 'owner' | 'administrators'>) {
  const me = getUid();
  const isOwner = owner === me;
  return { me, isOwner, isManager: isOwner || administrators.includes(me) };
}

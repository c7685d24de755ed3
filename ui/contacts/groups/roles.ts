import { getUid } from '../../services/session';
import type { ActiveChannel } from '../../store';

/** What the user is in a group; both where its owner is among its administrators. */
export function roleOf({ owner, administrators = [] }: Pick<ActiveChannel, 'owner' | 'administrators'>) {
  const me = getUid();
  const isOwner = owner === me;
  return { me, isOwner, isManager: isOwner || administrators.includes(me) };
}

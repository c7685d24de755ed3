import { useEffect, useState } from 'react';
import type { ContactRow } from '../../../shared/records';
import { logger } from '../../services/logger';
import { ContactsService } from '../../services/people';
import { useSession } from '../../services/session';
import type { ActiveChannel } from '../../store';

/** The others in a group, who are looked up only once they are wanted. */
export function useMembers(channel: ActiveChannel | undefined, isWanted: boolean): readonly ContactRow[] {
  const me = useSession(({ profile }) => String(profile?.id));
  const [people, setPeople] = useState<readonly ContactRow[]>([]);
  const ids = isWanted && channel?.type === 'GROUP' ? channel.members : undefined;
  useEffect(() => {
    if (!ids) return;
    let isShown = true;
    ContactsService.findByids(...ids.filter(id => id !== me))
      .then(people => isShown && setPeople(people))
      .catch(error => logger.error('the members could not be read', error));
    return () => {
      isShown = false;
    };
  }, [ids, me]);
  return people;
}

import { useState } from 'react';
import type { Place } from '../services/dialogs';
import { useDirectoryName, usePerson } from '../services/people';
import { useSession } from '../services/session';
import { Avatar } from '../widgets/Avatar';
import { PersonalMenu } from './PersonalMenu';
import './LeftAvatar.css';

/** The user's own picture; a click opens the personal menu. */
export function LeftAvatar() {
  const profile = useSession(session => session.profile);
  const id = String(profile?.id ?? '');
  const name = useDirectoryName()(usePerson(id)) || `${profile?.first_name ?? ''}${profile?.last_name ?? ''}`;
  const [menu, setMenu] = useState<Place>();
  return (
    <div className="left-avatar">
      <Avatar
        userId={id}
        username={name}
        onClick={event => {
          const { right, top } = event.currentTarget.getBoundingClientRect();
          setMenu({ x: right + 12, y: top });
        }}
      />
      {menu && <PersonalMenu {...menu} close={() => setMenu(undefined)} />}
    </div>
  );
}

import { openMenu } from '../services/menu';
import { AouthorizationManager, useSession } from '../services/session';
import { useText } from '../texts';
import { Avatar } from '../widgets/Avatar';
import './LeftAvatar.css';

/** The user's own picture, with what concerns the user behind it. */
export function LeftAvatar() {
  const text = useText();
  const profile = useSession(session => session.profile);
  const name = `${profile?.first_name ?? ''}${profile?.last_name ?? ''}`;
  return (
    <button
      type="button"
      className="left-avatar"
      aria-label={name}
      onClick={event => {
        event.stopPropagation();
        const { right, top } = event.currentTarget.getBoundingClientRect();
        openMenu({ x: right + 8, y: top }, [{ text: text('logout'), run: () => void AouthorizationManager.signOut() }]);
      }}
    >
      <Avatar userId={String(profile?.id ?? '')} username={name} onClick={null} />
    </button>
  );
}

import type { LightApp } from '../../store';
import { AppPicture } from '../../widgets/AppPicture';
import { CountBadge } from '../../widgets/CountBadge';
import { useOwnText } from '../texts';
import './AppIconItem.css';

export function AppIconItem({ app, onClick }: { app: LightApp; onClick(app: LightApp): void }) {
  const ownText = useOwnText();
  const name = app.app_name || ownText('unnamed');
  return (
    <button type="button" className="app-icon-item" title={app.note || name} onClick={() => onClick(app)}>
      <span className="app-icon-picture">
        <AppPicture src={app.ico} />
        <CountBadge count={app.badge} />
      </span>
      <span className="app-icon-name">{name}</span>
    </button>
  );
}

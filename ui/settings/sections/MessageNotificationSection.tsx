import { Checkbox } from 'antd';
import { setMyLocalTenantConfig, useSession } from '../../services/session';
import { useText } from '../../texts';

/** Both settings are on unless the user has switched them off. */
const alerts = { isFlashAlert: 'flashingReminder', isPopUpAlert: 'popUpReminder' } as const;

export function MessageNotificationSection() {
  const text = useText();
  const config = useSession(session => session.config);
  return (
    <>
      <h2>{text('messageNotification')}</h2>
      {(Object.keys(alerts) as (keyof typeof alerts)[]).map(key => (
        <Checkbox
          key={key}
          className="settings-tick"
          checked={config[key] !== 'off'}
          onChange={({ target }) => setMyLocalTenantConfig(key, target.checked ? 'on' : 'off')}
        >
          {text(alerts[key])}
        </Checkbox>
      ))}
    </>
  );
}

import { Button } from 'antd';
import { useEffect, useState } from 'react';
import { desktop } from '../../desktop/page';
import { eventBus } from '../services/eventBus';
import { AouthorizationManager, useSession } from '../services/session';
import { type MessageKey, useText } from '../texts';
import { AlertView } from '../widgets/AlertView';
import { Face } from '../widgets/Face';
import './MainWindowRoot.css';

/** Says why the session has ended; the program starts anew once that is read. */
function ForcedSignOutAlert() {
  const text = useText();
  const [reason, setReason] = useState<MessageKey>();
  useEffect(() => eventBus.addListener('forceSignOut', ({ message }) => setReason(first => first ?? message)), []);
  return (
    <AlertView
      isOpen={Boolean(reason)}
      title={reason && text(reason)}
      confirmTitle={text('sure')}
      onConfirm={() => desktop.tell('forceSignOut')}
    />
  );
}

/** The main window of a signed-in user. */
export default function MainWindowRoot() {
  const text = useText();
  const [isLeaving, setLeaving] = useState(false);
  const profile = useSession(session => session.profile);
  const enterprise = useSession(session => session.enterprise?.name);
  const name = `${profile?.first_name ?? ''}${profile?.last_name ?? ''}`;
  return (
    <div className="main-window" data-title-strip>
      <div className="main-window-face">
        <Face id={profile?.id} name={name} />
      </div>
      <h1>{name}</h1>
      <p>{enterprise}</p>
      <Button
        loading={isLeaving}
        onClick={() => {
          setLeaving(true);
          void AouthorizationManager.signOut();
        }}
      >
        {text('logout')}
      </Button>
      {/* Who leaves needn't hear that the servers have ended the session. */}
      {!isLeaving && <ForcedSignOutAlert />}
    </div>
  );
}

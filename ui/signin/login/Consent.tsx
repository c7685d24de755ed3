/*
 * Shows the row in which the user agrees to the service agreement and the privacy policy, and
 * holds back actions until that is done. The row and the hook take the same props, so the tick and
 * the dialog change one value owned by the parent. A guarded action runs at once if consent is
 * there; otherwise it waits in state until the dialog is confirmed, which also sets the tick.
 */
import { Button, Checkbox } from 'antd';
import { useId, useState } from 'react';
import { WindowManager } from '../../services/windowManager';
import { type MessageKey, useText } from '../../texts';
import { MarkedAlertView } from '../../widgets/AlertView';

/** A button and not a link, whose address would be shown in the window's corner. */
function PolicyLink({ label, address }: { label: MessageKey; address: MessageKey }) {
  const text = useText();
  return (
    <span className="login-policy">
      《
      <Button type="link" className="login-link" onClick={() => WindowManager.openUrlByDefaultBrowser(text(address))}>
        {text(label)}
      </Button>
      》
    </span>
  );
}

function Policies() {
  const text = useText();
  return (
    <>
      <PolicyLink label="serviceAgreement" address="serviceUrl" />
      {text('and')}
      <PolicyLink label="privacyPolicy" address="privacyUrl" />
    </>
  );
}

interface ConsentRowProps {
  hasAgree: boolean;
  onChange: (hasAgree: boolean) => void;
}

export function ConsentRow({ hasAgree, onChange }: ConsentRowProps) {
  const text = useText();
  // Ties the label to the box. The policy buttons stay outside the label, so a click on them
  // doesn't change the tick.
  const id = useId();
  return (
    <div className="login-consent">
      <Checkbox id={id} checked={hasAgree} onChange={({ target }) => onChange(target.checked)} />
      <span>
        <label htmlFor={id}>{text('readAndAgree')}</label>
        <Policies />
      </span>
    </div>
  );
}

/** `guard` runs what needs the user's consent, if need be after asking for it. The page has to draw `dialog`. */
export function useConsent({ hasAgree, onChange }: ConsentRowProps) {
  const text = useText();
  // The action that waits for an answer; the dialog is open exactly while there is one.
  const [waiting, setWaiting] = useState<() => void>();
  const close = () => setWaiting(undefined);
  return {
    // React calls a function that is given to a state setter, so the action is wrapped in another
    // one. Passed bare, it would be run by React and its result stored.
    guard: (run: () => void) => (hasAgree ? run() : setWaiting(() => run)),
    dialog: (
      <MarkedAlertView
        isOpen={Boolean(waiting)}
        alertType="info"
        title={text('tip')}
        messageRender={() => (
          <>
            {text('pleaseAgreeFirst')}
            <Policies />
          </>
        )}
        cancelTitle={text('cancel')}
        confirmTitle={text('sure')}
        onCancel={close}
        onConfirm={() => {
          close();
          onChange(true);
          // Still the action of this render, although close has emptied the state. It was made
          // before the tick, so values it captured hold the old consent.
          waiting?.();
        }}
      />
    ),
  };
}

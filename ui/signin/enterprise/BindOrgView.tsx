/*
 * Turns a typed code into an enterprise and asks for a yes before that enterprise is kept. Lookup
 * and keeping are two steps: `find` only puts the reply into `found`, which opens the first
 * dialog, and confirming there calls `keepBinding`. If an enterprise with a `u` is bound already,
 * its code and a link to the second dialog take the place of the field. Both confirmations end in
 * `onBindOrgChange`, and neither closes its dialog, so the parent has to take this view away.
 */
import { Button, Input } from 'antd';
import { useState } from 'react';
import {
  AuthorizationManager,
  type BoundEnterpriseInfo,
  bindEnterprise,
  keepBinding,
  unbindEnterprise,
} from '../../services/session';
import { useText } from '../../texts';
import { MarkedAlertView } from '../../widgets/AlertView';
import { Field } from '../controls/Field';
import { LoginForm } from '../controls/LoginForm';
import { PageHead } from '../controls/PageHead';
import { useAttempt } from '../useAttempt';

interface BindOrgViewProps {
  /** From now on users sign in at another address. */
  onBindOrgChange: () => void;
  onBack: () => void;
}

/** Binds this installation to an organisation that has a sign-in service of its own, or removes that binding. */
export function BindOrgView({ onBindOrgChange, onBack }: BindOrgViewProps) {
  const text = useText();
  // Read at render and not held in state here, so the parent's reaction to `onBindOrgChange` is
  // what brings a changed binding into view.
  const bound = AuthorizationManager.bindEnterpriseInfo;
  const [code, setCode] = useState('');
  const [found, setFound] = useState<BoundEnterpriseInfo>();
  const [isUnbinding, setUnbinding] = useState(false);
  const attempt = useAttempt();
  const { isBusy, run } = attempt;
  // A string in reply is a message key and is marked at the field. An info that lacks `n` or `u`
  // counts as not found, and only a full one opens the dialog. Errors aren't caught here but go on
  // to `run`.
  const find = async () => {
    const info = await bindEnterprise(code);
    if (typeof info === 'string') attempt.mark('code', text(info));
    else if (info.n && info.u) setFound(info);
    else attempt.mark('code', text('enterpriseNotFound'));
  };
  const dialog = { title: text('tip'), titleMaxHeight: 300, cancelTitle: text('cancel') };
  return (
    <LoginForm onSubmit={() => void run(find)}>
      <PageHead title={text('bindOrganization')} onBack={onBack} isBusy={isBusy}>
        {bound?.n ? text('boundOrganization') + bound.n : text('enterCodeToBind')}
      </PageHead>
      {bound?.u ? (
        <div className="login-row">
          {bound.code}
          <Button type="link" className="login-link" onClick={() => setUnbinding(true)}>
            {text('unbind')}
          </Button>
        </div>
      ) : (
        <>
          <Field attempt={attempt} name="code">
            {marks => (
              <Input
                {...marks}
                size="large"
                autoFocus
                aria-label={text('enterOrganizationCode')}
                placeholder={text('enterOrganizationCode')}
                value={code}
                readOnly={isBusy}
                onChange={({ target }) => setCode(target.value)}
              />
            )}
          </Field>
          <Button type="primary" size="large" block htmlType="submit" disabled={!code} loading={isBusy}>
            {text('bind')}
          </Button>
        </>
      )}
      <MarkedAlertView
        {...dialog}
        isOpen={Boolean(found)}
        alertType="info"
        message={text('organizationToBind') + found?.n}
        confirmTitle={text('sure')}
        onCancel={() => setFound(undefined)}
        onConfirm={() => {
          // The binding has to be kept before the parent is told, because the parent may read it
          // at once: LegacyLoginForm reloads its login and reads `bindEnterpriseInfo` in the
          // render that follows.
          if (found) keepBinding(found);
          onBindOrgChange();
        }}
      />
      <MarkedAlertView
        {...dialog}
        isOpen={isUnbinding}
        alertType="error"
        danger
        message={text('unbindOrganizationConfirm', { org: bound?.n })}
        confirmTitle={text('unbind')}
        onCancel={() => setUnbinding(false)}
        onConfirm={() => {
          unbindEnterprise();
          onBindOrgChange();
        }}
      />
    </LoginForm>
  );
}

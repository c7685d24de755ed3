/*
 * Shows the enterprises of the session's profile as buttons and hands the clicked one to `enter`.
 * While the sign-in is busy, further clicks do nothing and the clicked row has a spinner in place
 * of its arrow. The profile has to be in the session before this view is rendered, since it is
 * taken apart without a check.
 */
import { Spin } from 'antd';
import { useState } from 'react';
import { ArrowRightIcon } from '../../icons';
import { getMyProfile } from '../../services/session';
import { useText } from '../../texts';
import { EnterpriseIcon } from '../../widgets/EnterpriseSwitcher';
import { maskedPhone } from '../code/smsCode';
import { PageHead } from '../controls/PageHead';
import type { SignIn } from '../useSignIn';
import './EnterprisesView.css';

/** Lists the account's enterprises; a click enters one. */
export function EnterprisesView({ signIn: { isBusy, enter, back } }: { signIn: SignIn }) {
  const text = useText();
  // Tells only which row gets the spinner. It isn't reset after `enter`, which does no harm
  // because the spinner also needs `isBusy`.
  const [selectedEnterprise, setSelectedEnterprise] = useState<string | number>();
  const { phone, enterprises = [] } = getMyProfile();
  return (
    <>
      <PageHead title={text('chooseEnterprise')} onBack={back} isBusy={isBusy}>
        {phone && `${maskedPhone(phone)}  `}
        {text('chooseEnterpriseHint')}
      </PageHead>
      <ul className="login-enterprises" aria-busy={isBusy}>
        {enterprises.map(enterprise => (
          <li key={enterprise.id}>
            <button
              type="button"
              aria-disabled={isBusy}
              onClick={() => {
                // `aria-disabled` announces the state but doesn't block clicks as `disabled`
                // would, so this check has to.
                if (isBusy) return;
                setSelectedEnterprise(enterprise.id);
                void enter(enterprise);
              }}
            >
              <EnterpriseIcon enterprise={enterprise} isSelected={enterprise.isCurrentEnterprise} />
              <span title={enterprise.name}>{enterprise.name}</span>
              {isBusy && enterprise.id === selectedEnterprise ? (
                <Spin size="small" />
              ) : (
                <ArrowRightIcon width={16} height={16} color="--Ic07" />
              )}
            </button>
          </li>
        ))}
      </ul>
    </>
  );
}

import { Button, Input } from 'antd';
import { useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { AouthorizationManager } from '../../services/session';
import { useText } from '../../texts';
import { LoginForm } from '../controls/LoginForm';
import { PageHead } from '../controls/PageHead';
import type { Attempt } from '../useAttempt';
import { findPasswordFault, passwordRefusalKey } from './newPassword';

interface SetNewPasswordViewProps {
  road: Attempt;
  /** Proves whose account it is. */
  smsCode: string;
  onBack: () => void;
  onDone: () => void;
}

export function SetNewPasswordView({ road, smsCode, onBack, onDone }: SetNewPasswordViewProps) {
  const text = useText();
  const [pwd, setPwd] = useState('');
  const [confirmPwd, setConfirmPwd] = useState('');
  const save = async () => {
    const fault = findPasswordFault(pwd, confirmPwd);
    if (fault) return alertManager.alert(text(fault), 'warning');
    const reply = await AouthorizationManager.resetPwd(smsCode, pwd);
    if (reply?.errorCode !== 0) return alertManager.alert(text(passwordRefusalKey(reply?.errorCode)), 'error');
    alertManager.alert(text('pwdSetSucceed'), 'info');
    onDone();
  };
  return (
    <LoginForm onSubmit={() => void road.attempt(save)}>
      <PageHead title={text('set_password')} onBack={onBack} isBusy={road.isBusy}>
        {text('set_password_tip_message')}
      </PageHead>
      <Input.Password
        size="large"
        autoFocus
        aria-label={text('inputNewPwd')}
        placeholder={text('inputUserPwd')}
        value={pwd}
        readOnly={road.isBusy}
        onChange={({ target }) => setPwd(target.value)}
      />
      <Input.Password
        size="large"
        aria-label={text('inputNewPwdAgain')}
        placeholder={text('inputUserPwd')}
        value={confirmPwd}
        readOnly={road.isBusy}
        onChange={({ target }) => setConfirmPwd(target.value)}
      />
      <Button type="primary" size="large" block htmlType="submit" disabled={!pwd || !confirmPwd} loading={road.isBusy}>
        {text('save')}
      </Button>
    </LoginForm>
  );
}

import { Button, Input } from 'antd';
import { useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { AouthorizationManager } from '../../services/session';
import { useText } from '../../shell/messages';
import { LoginForm } from '../controls/LoginForm';
import { PageHead } from '../controls/PageHead';
import { useAction } from '../controls/useAction';
import { findPasswordFault, passwordRefusalKey } from './newPassword';

interface SetNewPasswordViewProps {
  /** Proves whose account it is. */
  smsCode: string;
  onBack: () => void;
  onDone: () => void;
}

export function SetNewPasswordView({ smsCode, onBack, onDone }: SetNewPasswordViewProps) {
  const text = useText();
  const [pwd, setPwd] = useState('');
  const [confirmPwd, setConfirmPwd] = useState('');
  const [isSaving, save] = useAction(async () => {
    const fault = findPasswordFault(pwd, confirmPwd);
    if (fault) return alertManager.alert(text(fault), 'warning');
    const reply = await AouthorizationManager.resetPwd(smsCode, pwd);
    if (reply?.errorCode !== 0) return alertManager.alert(text(passwordRefusalKey(reply?.errorCode)), 'error');
    alertManager.alert(text('pwdSetSucceed'), 'info');
    onDone();
  });
  return (
    <LoginForm onSubmit={() => void save()}>
      <PageHead title={text('set_password')} onBack={onBack} isBusy={isSaving}>
        {text('set_password_tip_message')}
      </PageHead>
      <Input.Password
        size="large"
        autoFocus
        aria-label={text('inputNewPwd')}
        placeholder={text('inputUserPwd')}
        value={pwd}
        readOnly={isSaving}
        onChange={({ target }) => setPwd(target.value)}
      />
      <Input.Password
        size="large"
        aria-label={text('inputNewPwdAgain')}
        placeholder={text('inputUserPwd')}
        value={confirmPwd}
        readOnly={isSaving}
        onChange={({ target }) => setConfirmPwd(target.value)}
      />
      <Button type="primary" size="large" block htmlType="submit" disabled={!pwd || !confirmPwd} loading={isSaving}>
        {text('save')}
      </Button>
    </LoginForm>
  );
}

import { Button, Input } from 'antd';
import { useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { findPasswordFault, isPasswordRefused, passwordRefusalKey, resetPwd } from '../../services/session';
import { Toast } from '../../services/toast';
import { useText } from '../../texts';
import { Field } from '../controls/Field';
import { LoginForm } from '../controls/LoginForm';
import { PageHead } from '../controls/PageHead';
import type { Attempt } from '../useAttempt';

interface SetNewPasswordViewProps {
  attempt: Attempt;
  /** The code that proves whose account it is. */
  smsCode: string;
  onBack: () => void;
  onDone: () => void;
}

export function SetNewPasswordView({ attempt, smsCode, onBack, onDone }: SetNewPasswordViewProps) {
  const text = useText();
  const [pwd, setPwd] = useState('');
  const [confirmPwd, setConfirmPwd] = useState('');
  const save = async () => {
    const fault = findPasswordFault(pwd, confirmPwd);
    const isAboutRepetition = fault === 'confirmNewPassword' || fault === 'passwordsDiffer';
    if (fault) return attempt.mark(isAboutRepetition ? 'confirmPwd' : 'pwd', text(fault));
    const { errorCode } = (await resetPwd(smsCode, pwd)) ?? {};
    if (errorCode !== 0) {
      const message = text(passwordRefusalKey(errorCode));
      return isPasswordRefused(errorCode) ? attempt.mark('pwd', message) : alertManager.alert(message, 'error');
    }
    Toast.showSuccess(text('setPasswordSucceeded'));
    onDone();
  };
  return (
    <LoginForm onSubmit={() => void attempt.run(save)}>
      <PageHead title={text('setPassword')} onBack={onBack} isBusy={attempt.isBusy}>
        {text('passwordRules')}
      </PageHead>
      <Field attempt={attempt} name="pwd">
        {marks => (
          <Input.Password
            {...marks}
            size="large"
            autoFocus
            aria-label={text('enterNewPassword')}
            placeholder={text('enterNewPassword')}
            value={pwd}
            readOnly={attempt.isBusy}
            onChange={({ target }) => setPwd(target.value)}
          />
        )}
      </Field>
      <Field attempt={attempt} name="confirmPwd">
        {marks => (
          <Input.Password
            {...marks}
            size="large"
            aria-label={text('confirmNewPassword')}
            placeholder={text('confirmNewPassword')}
            value={confirmPwd}
            readOnly={attempt.isBusy}
            onChange={({ target }) => setConfirmPwd(target.value)}
          />
        )}
      </Field>
      <Button
        type="primary"
        size="large"
        block
        htmlType="submit"
        disabled={!pwd || !confirmPwd}
        loading={attempt.isBusy}
      >
        {text('save')}
      </Button>
    </LoginForm>
  );
}

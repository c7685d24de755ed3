/*
 * Lets the user type a new password twice and saves it with the SMS code as proof. Both entries
 * are checked locally first, and the request is sent only if they pass. A fault is marked at the
 * field it concerns, other failures appear as an alert, and success shows a toast before the
 * caller is told.
 */
import { Button, Input } from 'antd';
import { useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { findPasswordFault, isPasswordRefused, passwordRefusalKey, resetPassword } from '../../services/session';
import { Toast } from '../../services/toast';
import { useText } from '../../texts';
import { Field } from '../controls/Field';
import { LoginForm } from '../controls/LoginForm';
import { PageHead } from '../controls/PageHead';
import type { Attempt } from '../useAttempt';

interface SetNewPasswordViewProps {
  /**
   * Owned by the parent, which clears its messages when the page changes. While it is busy the
   * fields are read-only.
   */
  attempt: Attempt;
  /** The code that proves whose account it is. */
  smsCode: string;
  onBack: () => void;
  onDone: () => void;
}

export function SetNewPasswordView({ attempt, smsCode, onBack, onDone }: SetNewPasswordViewProps) {
  const text = useText();
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const save = async () => {
    const fault = findPasswordFault(password, confirmation);
    // The fault is also the key of its message. Two keys concern the repetition: 'passwordsDiffer'
    // marks the second field, while a fault outside these two marks the first.
    const isAboutRepetition = fault === 'confirmNewPassword' || fault === 'passwordsDiffer';
    if (fault) return attempt.mark(isAboutRepetition ? 'confirmation' : 'password', text(fault));
    // A missing answer becomes an empty object, whose errorCode is undefined. That isn't 0, so it
    // counts as a failure and not as a saved password.
    const { errorCode } = (await resetPassword(smsCode, password)) ?? {};
    if (errorCode !== 0) {
      const message = text(passwordRefusalKey(errorCode));
      // A refusal of the password itself is marked at its field, where the user can type another
      // one.
      return isPasswordRefused(errorCode) ? attempt.mark('password', message) : alertManager.alert(message, 'error');
    }
    Toast.showSuccess(text('setPasswordSucceeded'));
    // Nothing is returned after this, and the attempt stays busy only for true, so it is free
    // again for the pages that follow.
    onDone();
  };
  return (
    <LoginForm onSubmit={() => void attempt.run(save)}>
      <PageHead title={text('setPassword')} onBack={onBack} isBusy={attempt.isBusy}>
        {text('passwordRules')}
      </PageHead>
      <Field attempt={attempt} name="password">
        {marks => (
          <Input.Password
            {...marks}
            size="large"
            autoFocus
            aria-label={text('enterNewPassword')}
            placeholder={text('enterNewPassword')}
            value={password}
            readOnly={attempt.isBusy}
            onChange={({ target }) => setPassword(target.value)}
          />
        )}
      </Field>
      <Field attempt={attempt} name="confirmation">
        {marks => (
          <Input.Password
            {...marks}
            size="large"
            aria-label={text('confirmNewPassword')}
            placeholder={text('confirmNewPassword')}
            value={confirmation}
            readOnly={attempt.isBusy}
            onChange={({ target }) => setConfirmation(target.value)}
          />
        )}
      </Field>
      <Button
        type="primary"
        size="large"
        block
        htmlType="submit"
        disabled={!password || !confirmation}
        loading={attempt.isBusy}
      >
        {text('save')}
      </Button>
    </LoginForm>
  );
}

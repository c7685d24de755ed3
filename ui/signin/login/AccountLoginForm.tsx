/*
 * Draws the name and password form for signing in with an account. It keeps no values of its own:
 * each edit goes to the parent as a whole new login object and comes back through the props. Enter
 * in a field and the button share one submit path, which either hands over to the parent or marks
 * the password field through the attempt.
 */
import { Button, Checkbox, Input } from 'antd';
import type { ReactNode } from 'react';
import { AuthorizationManager } from '../../services/session';
import { useText } from '../../texts';
import { Field } from '../controls/Field';
import type { Attempt } from '../useAttempt';
import { type AccountLogin, getLocalLoginInfoWithUserName } from './rememberedLogin';

interface AccountLoginFormProps {
  login: AccountLogin;
  /**
   * Typing a name replaces the whole login by what is remembered under that name, so the password
   * and ticks given for another name are dropped. The other controls change one value each.
   */
  onChange: (login: AccountLogin) => void;
  attempt: Attempt;
  onSubmit: () => void;
  onForgotten: () => void;
  /** Further fields below the button. */
  children?: ReactNode;
}

export function AccountLoginForm({ login, onChange, attempt, onSubmit, onForgotten, children }: AccountLoginFormProps) {
  const text = useText();
  const { isBusy } = attempt;
  // Asks only for something besides blanks: a name of two spaces counts as missing, while one with
  // a space at its end passes and is handed on untrimmed.
  const isComplete = Boolean(login.username.trim() && login.password.trim());
  // The button is disabled while the form is incomplete, so the message is reached by way of the
  // Enter key.
  const submit = () => (isComplete ? onSubmit() : attempt.mark('password', text('enterAccountAndPassword')));
  // A read-only field keeps its focus, yet its value can't change while an attempt runs.
  const field = { size: 'large', readOnly: isBusy } as const;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of the fields in it
    <div
      className="login-form"
      onKeyDown={({ key, target, nativeEvent }) => {
        // Enter that confirms a word in an input method must not submit, and Enter on a button
        // already clicks it, so only input elements count.
        if (key === 'Enter' && !nativeEvent.isComposing && target instanceof HTMLInputElement) submit();
      }}
    >
      <Input
        {...field}
        autoFocus={!login.username}
        aria-label={text('enterNameOrEmail')}
        placeholder={text('enterNameOrEmail')}
        value={login.username}
        onChange={({ target }) => onChange(getLocalLoginInfoWithUserName(target.value))}
      />
      <Field attempt={attempt} name="password">
        {marks => (
          <Input.Password
            {...field}
            {...marks}
            autoFocus={Boolean(login.username)}
            aria-label={text('enterPassword')}
            placeholder={text('enterPassword')}
            value={login.password}
            onChange={({ target }) => onChange({ ...login, password: target.value })}
          />
        )}
      </Field>
      <div className="login-row">
        <Checkbox
          checked={login.isPasswordRemembered}
          onChange={({ target }) => onChange({ ...login, isPasswordRemembered: target.checked })}
        >
          {text('rememberPassword')}
        </Checkbox>
        {!AuthorizationManager.bindEnterpriseInfo?.u && (
          <Button type="link" className="login-link" onClick={onForgotten}>
            {text('forgotPassword')}
            {text('retrievePassword')}
          </Button>
        )}
      </div>
      <Button type="primary" size="large" block disabled={!isComplete} loading={isBusy} onClick={submit}>
        {text('login')}
      </Button>
      {children}
    </div>
  );
}

/*
 * Holds the older sign-in as one component whose `mode` picks the fields. `submit` checks the
 * input and starts `logIn`, which gets a token, loads the profile and finds the enterprise;
 * `enter` then finishes, opens the device registration or reports a refusal. If several
 * enterprises are possible and none is remembered, `choosing` opens a list, and a click there goes
 * on with `enter`. A forgotten password leaves this path after the token and continues in
 * `setPassword`.
 */
import { Button, Input } from 'antd';
import { useState } from 'react';
import type { Enterprise, UserProfile } from '../../../shared/records';
import { alertManager } from '../../services/alertManager';
import {
  AuthorizationManager,
  findPasswordFault,
  getMyLocalConfig,
  getProfile,
  type LoginType,
  passwordRefusalKey,
  requestToken,
  resetPassword,
  setMyLocalConfig,
  setSession,
} from '../../services/session';
import { type MessageKey, useLocale, useText } from '../../texts';
import { Dialog } from '../../widgets/Dialog';
import { isPhone, useSMSCodeRequest } from '../code/smsCode';
import { CountdownCodeButton } from '../controls/CountdownCodeButton';
import { enterEnterprise, UNREGISTERED, USABLE } from '../entering';
import { BindOrgView } from '../enterprise/BindOrgView';
import { deviceRefusalText, requestFailureKey, tokenFailureText } from '../failures';
import { ConsentRow } from '../login/Consent';
import { getLocalLoginInfo, getLocalLoginInfoWithUserName, saveConsent, saveLoginInfo } from '../login/rememberedLogin';
import { useOwnText } from '../texts';
import type { DeviceAttempt } from '../useSignIn';
import { ClearableInput } from './ClearableInput';
import { RememberPasswordCheckbox } from './RememberPasswordCheckbox';

/** Password, SMS code, forgotten password, binding and the choice of an enterprise in one form. */
export function LegacyLoginForm({ attempt }: { attempt: DeviceAttempt }) {
  const text = useText();
  const ownText = useOwnText();
  const lang = useLocale();
  const sendCode = useSMSCodeRequest();
  // 'newPassword' has no link to it: it is reached only from 'forgotten', once the code has been
  // accepted.
  const [mode, setMode] = useState<'password' | 'sms' | 'forgotten' | 'newPassword' | 'binding'>('password');
  // Account, password, the wish to remember it and the consent in one object. Typing an account
  // name replaces all of it with what `getLocalLoginInfoWithUserName` gives for that name, so a
  // password typed earlier doesn't carry over by itself.
  const [login, setLogin] = useState(getLocalLoginInfo);
  const [isPasswordVisible, setPasswordVisible] = useState(false);
  const [phone, setPhone] = useState('');
  // Shared by 'sms' and 'forgotten', and sent once more with the new password by `setPassword`.
  const [code, setCode] = useState('');
  const [newPassword, setNewPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [errorLine, setErrorLine] = useState<MessageKey>();
  /** The profile whose enterprises are offered in a list. Without one the list is closed. */
  const [choosing, setChoosing] = useState<UserProfile>();
  const alertError = (message: string) => alertManager.alert(message, 'error');
  const warn = (message: string) => alertManager.alert(message, 'warning');

  // Gives what `finish` or `openRegistration` gives, and false after a refusal or an error. Both
  // of those are told to the user here, so a failing `enterEnterprise` doesn't reach the `catch`
  // in `submit`.
  async function enter(profile: UserProfile, enterprise: Enterprise) {
    try {
      const state = await enterEnterprise(profile, enterprise);
      if (state === USABLE) return attempt.finish();
      if (state === UNREGISTERED) return attempt.openRegistration();
      alertError(deviceRefusalText(text, state, enterprise.name));
    } catch (error) {
      alertError(text(requestFailureKey(error)));
    }
    return false;
  }

  async function logIn(name: string, secret: string, type: LoginType) {
    const token = await requestToken(name, secret, type);
    if ('errorCode' in token) {
      // Undefined lets the default 'loginFailed' apply to a password login. For a code, a refusal
      // that has no row is put down to the code.
      alertError(tokenFailureText(text, token, type, type === 'password' ? undefined : 'wrongCode'));
      return false;
    }
    // Saved only after a token has been granted, so a refused login leaves no consent behind for
    // that name.
    saveConsent(name);
    // The login stops here without a profile or an enterprise. `code` stays in state because
    // `setPassword` needs it.
    if (mode === 'forgotten') {
      setMode('newPassword');
      return false;
    }
    const profile = await getProfile();
    setSession({ profile });
    // Comes after the profile request, so if that fails, the stored login stays as it was.
    saveLoginInfo(login);
    const { enterprise, enterprises = [] } = profile;
    const { isRememberTenant, defaultEnterprise } = getMyLocalConfig() ?? {};
    // Compared as strings, so that true and 'true', or 7 and '7', count as equal. The result is
    // false if nothing is to be remembered and undefined if the remembered id isn't in the list
    // any more.
    const remembered =
      String(isRememberTenant) === 'true' && enterprises.find(({ id }) => String(id) === String(defaultEnterprise));
    // With two or more enterprises only the remembered one is entered without asking: of the ids 5
    // and 7 with 7 remembered, 7 is entered, and with none remembered the list opens. With one or
    // none, the profile's own `enterprise` goes first, and if there is neither, the error line
    // says so.
    const target = enterprises.length > 1 ? remembered : (enterprise ?? enterprises[0]);
    if (target) return enter(profile, target);
    if (enterprises.length > 1) setChoosing(profile);
    else setErrorLine('invalidEnterprise');
    return false;
  }

  // Nothing is sent until all checks have passed, and consent is asked for first, whatever the
  // input. The last check can only concern a code, since an empty password has been turned away
  // before it.
  function submit(name: string, secret: string, type: LoginType) {
    if (!login.hasAgree) return alertError(ownText('agreeFirst'));
    if (type === 'password' && !(name && secret)) return warn(text('enterAccountAndPassword'));
    if (type === 'verifyCode' && !isPhone(name)) return warn(text('invalidPhoneNumber'));
    if (!secret) return warn(text('pleaseEnter', { message: text('mobileCode') }));
    void attempt.run(() =>
      logIn(name, secret, type).catch(error => {
        // The line is set here and the error thrown on, so that `run` still learns of the failure.
        setErrorLine('loginFailed');
        throw error;
      }),
    );
  }

  async function setPassword() {
    const fault = findPasswordFault(newPassword, confirmation);
    if (fault) return warn(text(fault));
    const reply = await resetPassword(code, newPassword);
    // Without a reply the form stays as it is, with the input kept for another try.
    if (!reply) return;
    if (reply.errorCode !== 0) return alertError(text(passwordRefusalKey(reply.errorCode)));
    alertManager.alert(text('setPasswordSucceeded'));
    // These states outlive a change of `mode`, so they are emptied by hand. The password in
    // `login` goes too, as it has just been replaced, while the account name stays for the next
    // login.
    for (const empty of [setCode, setNewPassword, setConfirmation]) empty('');
    setLogin({ ...login, password: '' });
    setMode('password');
  }

  // Wraps a setter so that typing also removes the error line. The new password fields do without
  // it, because there the line shows the password rule from focus to blur.
  const type = (set: (value: string) => void) => (value: string) => {
    setErrorLine(undefined);
    set(value);
  };
  const link = (label: string, next: typeof mode) => (
    <Button type="link" onClick={() => setMode(next)}>
      {label}
    </Button>
  );

  // This early return has to stay below all hooks, since React needs the same hooks in the same
  // order at each render.
  if (mode === 'binding')
    return (
      <BindOrgView
        onBack={() => setMode('password')}
        onBindOrgChange={() => {
          // Reads the stored login again under the new binding; the render that follows also picks
          // up `bound` anew.
          setLogin(getLocalLoginInfo());
          setMode('password');
        }}
      />
    );
  const { bindEnterpriseInfo: bound } = AuthorizationManager;
  return (
    <div className="login-form">
      {mode === 'password' && (
        <>
          <Input
            aria-label={text('enterNameOrEmail')}
            placeholder={text('enterNameOrEmail')}
            value={login.username}
            onChange={({ target }) => type(name => setLogin(getLocalLoginInfoWithUserName(name)))(target.value)}
          />
          <ClearableInput
            type={isPasswordVisible ? 'text' : 'password'}
            placeholder={text('enterPassword')}
            value={login.password}
            onChange={({ inputVale }) => type(password => setLogin({ ...login, password }))(inputVale)}
            onKeyDown={({ key, ctrlKey, nativeEvent }) => {
              // During composition Enter confirms a word of the input method and mustn't submit
              // the form.
              if (key !== 'Enter' || ctrlKey || nativeEvent.isComposing) return;
              // Enter on an incomplete login sets the line in the form and skips `submit`, so this
              // comes before the question of consent. The login button goes through `submit` and
              // gets a warning instead.
              if (login.username && login.password) submit(login.username, login.password, 'password');
              else setErrorLine('enterAccountAndPassword');
            }}
          />
          <Button type="link" aria-pressed={isPasswordVisible} onClick={() => setPasswordVisible(!isPasswordVisible)}>
            {ownText('showPassword')}
          </Button>
          <RememberPasswordCheckbox
            lang={lang}
            checked={login.isPasswordRemembered}
            onChange={isPasswordRemembered => setLogin({ ...login, isPasswordRemembered })}
          />
          {!bound?.u && link(text('retrievePassword'), 'forgotten')}
          <Button type="primary" onClick={() => submit(login.username, login.password, 'password')}>
            {text('login')}
            {attempt.isBusy && '...'}
          </Button>
          {link(text('verificationCodeLogin'), 'sms')}
        </>
      )}
      {(mode === 'sms' || mode === 'forgotten') && (
        <>
          <Input
            prefix={'+\u00a086'}
            aria-label={text('enterPhoneNumber')}
            placeholder={text('enterPhoneNumber')}
            value={phone}
            onChange={({ target }) => type(setPhone)(target.value)}
          />
          <Input
            aria-label={text('mobileCode')}
            placeholder={text('pleaseEnter', { message: text('mobileCode') })}
            value={code}
            onChange={({ target }) => type(setCode)(target.value)}
            suffix={
              <CountdownCodeButton
                label={text('retrieveCode')}
                countingLabel={seconds => `${seconds} s`}
                onClick={() => sendCode(phone)}
              />
            }
          />
          <Button type="primary" loading={attempt.isBusy} onClick={() => submit(phone, code, 'verifyCode')}>
            {text(mode === 'sms' ? 'login' : 'next')}
          </Button>
          {link(text('passwordLogin'), 'password')}
        </>
      )}
      {mode === 'newPassword' && (
        <>
          <Input.Password
            placeholder={text('enterNewPassword')}
            value={newPassword}
            onFocus={() => setErrorLine('passwordInvalid')}
            onBlur={() => setErrorLine(undefined)}
            onChange={({ target }) => setNewPassword(target.value)}
          />
          <Input.Password
            placeholder={text('confirmNewPassword')}
            value={confirmation}
            onChange={({ target }) => setConfirmation(target.value)}
          />
          <Button type="primary" loading={attempt.isBusy} onClick={() => void attempt.run(setPassword)}>
            {text('sure')}
          </Button>
        </>
      )}
      {errorLine && <p role="alert">{text(errorLine)}</p>}
      {link(bound?.n ? text('currentOrganization') + bound.n : text('bindOrganization'), 'binding')}
      <ConsentRow hasAgree={login.hasAgree} onChange={hasAgree => setLogin({ ...login, hasAgree })} />
      <Dialog
        open={Boolean(choosing)}
        title={text('chooseEnterprise')}
        footer={null}
        onCancel={() => setChoosing(undefined)}
      >
        {choosing?.enterprises?.map(enterprise => (
          <Button
            key={enterprise.id}
            block
            type={enterprise.id === AuthorizationManager.currentEnterprise ? 'primary' : 'text'}
            onClick={() => {
              // A choice by hand drops the remembered enterprise and keeps the other settings. If
              // the two entries stayed, a later login could skip the list and enter the old one.
              const { isRememberTenant: _, defaultEnterprise: __, ...config } = getMyLocalConfig() ?? {};
              setMyLocalConfig(config);
              setChoosing(undefined);
              // `choosing` still holds the profile here, because `setChoosing` changes the state
              // only for the next render.
              void attempt.run(() => enter(choosing, enterprise));
            }}
          >
            {enterprise.name}
          </Button>
        ))}
      </Dialog>
    </div>
  );
}

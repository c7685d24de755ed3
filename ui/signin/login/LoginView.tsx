/*
 * Brings together the ways to sign in, along with binding an organisation and retrieving a
 * password. One state picks the sub-page and another the form on it, while the account values and
 * the phone number are held here and so outlast a change of either. A password login passes the
 * consent guard, is remembered, and then goes to the shared sign-in. Messages are cleared whenever
 * the sub-page or the form changes.
 */
import { Button, Segmented } from 'antd';
import { useEffect, useState } from 'react';
import { ArrowRightIcon } from '../../icons';
import { AuthorizationManager } from '../../services/session';
import { useText } from '../../texts';
import { PhoneForm } from '../code/PhoneForm';
import { SMSCodePage } from '../code/SMSCodePage';
import { AutoLoginTick } from '../controls/AutoLoginTick';
import { PageHead } from '../controls/PageHead';
import { BindOrgView } from '../enterprise/BindOrgView';
import { ForgotPasswordView } from '../password/ForgotPasswordView';
import type { SignIn } from '../useSignIn';
import { AccountLoginForm } from './AccountLoginForm';
import { ConsentRow, useConsent } from './Consent';
import { CornerButton } from './CornerButton';
import { LoginQRCodeView } from './LoginQRCodeView';
import { getLocalLoginInfo, saveLoginInfo } from './rememberedLogin';

type LoginType = 'account' | 'code';
/**
 * The account and the phone form take turns on 'forms'. Each other sub-page replaces the whole
 * view and leads back there.
 */
type SubPage = 'forms' | 'smsCode' | 'qrCode' | 'organisation' | 'forgotPassword';

/**
 * All ways to sign in. It stays in the document, hidden, while other pages are shown, so that its fields keep their
 * text.
 */
export function LoginView({ signIn, isShown }: { signIn: SignIn; isShown: boolean }) {
  const text = useText();
  const { isBusy } = signIn;
  const [page, setPage] = useState<SubPage>('forms');
  const [loginType, setLoginType] = useState<LoginType>('account');
  // The function itself is passed, so that storage isn't read again on each render.
  const [login, setLogin] = useState(getLocalLoginInfo);
  const [phone, setPhone] = useState('');
  // Consent is part of the account values, but both forms show it: a tick made beside the phone
  // form also counts for the password form. Typing another user name loads that user's consent
  // instead.
  const consent = { hasAgree: login.hasAgree, onChange: (hasAgree: boolean) => setLogin({ ...login, hasAgree }) };
  const { guard, dialog } = useConsent(consent);

  // Without an argument this returns to the form used last: someone who left the phone form to
  // bind an organisation finds it again. It shouldn't be passed on as a bare callback, since an
  // argument from the caller would be taken for the type.
  const showForms = (type = loginType) => {
    setLoginType(type);
    setPage('forms');
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was said goes with its page
  useEffect(signIn.clear, [page, loginType]);

  // When the user comes back to this page the code is used up, so the forms are shown.
  useEffect(() => {
    // The other sub-pages stay as they were.
    if (isShown) setPage(page => (page === 'smsCode' ? 'forms' : page));
  }, [isShown]);

  // The early returns begin below the last hook, because React needs the same hooks in the same
  // order on every render.
  if (page === 'smsCode')
    return (
      <SMSCodePage
        phone={phone}
        submitLabel={text('next')}
        attempt={signIn}
        onSubmit={code => void signIn.logIn(phone, code, 'verifyCode')}
        onBack={() => showForms('code')}
      >
        <Button type="link" className="login-link" disabled={isBusy} onClick={() => showForms('account')}>
          {text('switchAccountPasswordLogin')}
        </Button>
      </SMSCodePage>
    );
  // Leaving this sub-page removes the view, and its polling ends with it.
  if (page === 'qrCode') return <LoginQRCodeView signIn={signIn} onAccountLogin={() => showForms('account')} />;
  if (page === 'organisation')
    return (
      <BindOrgView
        onBack={() => showForms()}
        onBindOrgChange={() => {
          // Remembered logins are stored by organisation, so the values are read again under the
          // new one. What had been typed before is replaced.
          setLogin(getLocalLoginInfo());
          showForms();
        }}
      />
    );
  if (page === 'forgotPassword')
    return (
      <ForgotPasswordView
        onBack={() => showForms()}
        onDone={() => {
          // The password in the form is out of date after the change, so it is emptied; the name
          // and the ticks stay.
          setLogin({ ...login, password: '' });
          showForms('account');
        }}
      />
    );

  // Undefined while no organisation is bound, in which case the button below offers to bind one.
  const organisation = AuthorizationManager.bindEnterpriseInfo?.n;
  // Handed to whichever form is shown. While a login runs the ticks are inert, so the consent
  // can't be withdrawn under it.
  const ticks = (
    <div className="login-ticks" inert={isBusy}>
      <ConsentRow {...consent} />
      <AutoLoginTick />
    </div>
  );
  return (
    <>
      {/* Nothing else can begin while a login runs. */}
      <div inert={isBusy}>
        <CornerButton kind="scanQrCodeLogin" onClick={() => setPage('qrCode')} />
        <PageHead title={text('welcomeToTessaly')} />
        <button type="button" className="login-organisation" onClick={() => setPage('organisation')}>
          <span>{organisation ? text('currentOrganization') + organisation : text('bindOrganization')}</span>
          <ArrowRightIcon width={16} height={16} color="--Ic07" />
        </button>
        <Segmented<LoginType>
          block
          size="large"
          aria-label={text('login')}
          value={loginType}
          onChange={setLoginType}
          options={[
            { value: 'account', label: text('passwordLogin') },
            { value: 'code', label: text('verificationCodeLogin') },
          ]}
        />
      </div>
      {loginType === 'account' ? (
        <AccountLoginForm
          key={String(isShown)} // a button that was hidden while it was busy would go on looking busy
          attempt={signIn}
          login={login}
          onChange={setLogin}
          onForgotten={() => setPage('forgotPassword')}
          onSubmit={() =>
            guard(() => {
              // Stored before the request, so the name and the choice are remembered even if the
              // login fails. Consent isn't stored here, but only once a token is granted. An error
              // from storage is caught inside and doesn't stop the login.
              saveLoginInfo(login);
              void signIn.logIn(login.username, login.password, 'password');
            })
          }
        >
          {ticks}
        </AccountLoginForm>
      ) : (
        <PhoneForm
          attempt={signIn}
          phone={phone}
          onChange={setPhone}
          guard={guard}
          onCodeSent={() => setPage('smsCode')}
        >
          {ticks}
        </PhoneForm>
      )}
      {dialog}
    </>
  );
}

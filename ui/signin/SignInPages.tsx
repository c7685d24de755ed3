import { useEffect, useRef } from 'react';
import { useText } from '../texts';
import { useAppTheme } from '../theme';
import { MarkedAlertView } from '../widgets/AlertView';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { Backdrop } from './Backdrop';
import { PageHead } from './controls/PageHead';
import { DeviceRegistrationListView } from './device/DeviceRegistrationListView';
import { DeviceRegistrationView } from './device/DeviceRegistrationView';
import { EnterprisesView } from './enterprise/EnterprisesView';
import { LoginView } from './login/LoginView';
import { useOwnText } from './texts';
import { useSignIn } from './useSignIn';
import './SignInPages.css';

/** All that people who sign in by hand come across. */
export function SignInPages() {
  useAppTheme(); // draws the page again when the theme changes, since icons get their colour only then
  const text = useText();
  const ownText = useOwnText();
  const signIn = useSignIn();
  const { page, deviceMessage } = signIn;
  const box = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the keyboard goes on in the page that has just come
  useEffect(() => {
    signIn.clear(); // messages belong to the page that showed them
    const shown = box.current?.querySelector('.login-box:not([hidden])');
    if (!shown?.contains(document.activeElement))
      shown?.querySelector<HTMLElement>('.ant-input:not([readonly]), li button')?.focus({ focusVisible: true });
  }, [page.tag]);
  const isLogin = page.tag === 'login';
  return (
    <>
      <div className="login-window">
        <Backdrop />
        <main className="login-page" ref={box}>
          <div className="login-box" hidden={!isLogin}>
            <LoginView signIn={signIn} isShown={isLogin} />
          </div>
          {!isLogin && (
            <div className="login-box">
              {/* What a server says may be more than a page can draw: there is always a way back. */}
              <ErrorBoundary
                subject={page}
                fallback={<PageHead onBack={signIn.back}>{text('requestFailed')}</PageHead>}
              >
                {page.tag === 'enterprises' && <EnterprisesView signIn={signIn} />}
                {page.tag === 'device' && <DeviceRegistrationView signIn={signIn} info={page.info} />}
                {page.tag === 'deviceList' && <DeviceRegistrationListView signIn={signIn} info={page.info} />}
              </ErrorBoundary>
            </div>
          )}
        </main>
      </div>
      <div className="login-title-strip" data-title-strip />
      <MarkedAlertView
        isOpen={Boolean(deviceMessage)}
        alertType="info"
        title={text('tip')}
        message={deviceMessage}
        cancelTitle={text('cancel')}
        confirmTitle={ownText('otherEnterprise')}
        onCancel={signIn.closeDeviceDialog}
        onConfirm={signIn.chooseEnterprise}
      />
    </>
  );
}

/*
 * Leads through replacing a forgotten password: phone number, SMS code, new password. The number
 * and the code are held here for the steps that follow. All steps share one attempt, whose
 * messages are cleared at every change of step, and the last step reports success straight to the
 * caller.
 */
import { useEffect, useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { requestToken } from '../../services/session';
import { useText } from '../../texts';
import { PhoneForm } from '../code/PhoneForm';
import { SMSCodePage } from '../code/SMSCodePage';
import { PageHead } from '../controls/PageHead';
import { isOwnFault, tokenFailureText } from '../failures';
import { useAttempt } from '../useAttempt';
import { SetNewPasswordView } from './SetNewPasswordView';

interface ForgotPasswordViewProps {
  onBack: () => void;
  /** Called when the new password is set. */
  onDone: () => void;
}

type Page = 'phone' | 'code' | 'newPassword';

/** Asks for a code sent by SMS, which proves whose account it is, and then for a new password. */
export function ForgotPasswordView({ onBack, onDone }: ForgotPasswordViewProps) {
  const text = useText();
  const [page, setPage] = useState<Page>('phone');
  const [phone, setPhone] = useState('');
  const [smsCode, setSmsCode] = useState('');
  const attempt = useAttempt();
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was said goes with its page
  useEffect(attempt.clear, [page]);
  // Called through the attempt, which keeps the page busy meanwhile and logs a rejection.
  const check = async (code: string) => {
    // Requested to have the code checked: on success nothing of the token is read here.
    const token = await requestToken(phone, code, 'verifyCode');
    if ('errorCode' in token) {
      const message = tokenFailureText(text, token, 'verifyCode', 'wrongCode');
      // A fault of the user's own is marked at the code field; anything else appears as an alert.
      return isOwnFault(token) ? attempt.mark('code', message) : alertManager.alert(message, 'error');
    }
    // The next page sends the same code once more, as proof for the new password.
    setSmsCode(code);
    setPage('newPassword');
  };
  // Both later pages go back to the phone number, which is still filled in. From there the way
  // forward leads through onCodeSent again.
  const showPhone = () => setPage('phone');

  if (page === 'code')
    return (
      <SMSCodePage
        phone={phone}
        submitLabel={text('authentication')}
        attempt={attempt}
        onSubmit={code => void attempt.run(() => check(code))}
        onBack={showPhone}
      />
    );
  if (page === 'newPassword')
    return <SetNewPasswordView attempt={attempt} smsCode={smsCode} onBack={showPhone} onDone={onDone} />;
  return (
    <>
      <PageHead title={text('retrievePassword')} onBack={onBack} isBusy={attempt.isBusy}>
        {text('verifyBeforePasswordChange')}
      </PageHead>
      <PhoneForm attempt={attempt} phone={phone} onChange={setPhone} onCodeSent={() => setPage('code')} />
    </>
  );
}

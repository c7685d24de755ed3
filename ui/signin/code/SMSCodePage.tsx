import { Button } from 'antd';
import { type ReactNode, useState } from 'react';
import { useText } from '../../texts';
import { CountdownCodeButton } from '../controls/CountdownCodeButton';
import { LoginForm } from '../controls/LoginForm';
import { NRVOtpInputNumber } from '../controls/NRVOtpInputNumber';
import { PageHead } from '../controls/PageHead';
import { maskedPhone, useSMSCodeRequest } from './smsCode';

const LENGTH = 6;

interface SMSCodePageProps {
  phone: string;
  submitLabel: string;
  isBusy: boolean;
  /** Runs by itself once the last digit is there. */
  onSubmit: (code: string) => void;
  onBack: () => void;
  children?: ReactNode;
}

/** Takes the code that has just gone to a phone. */
export function SMSCodePage({ phone, submitLabel, isBusy, onSubmit, onBack, children }: SMSCodePageProps) {
  const text = useText();
  const sendCode = useSMSCodeRequest();
  const [code, setCode] = useState('');
  return (
    <LoginForm onSubmit={() => onSubmit(code)}>
      <PageHead title={text('enter_phone_number_verification_code')} onBack={onBack} isBusy={isBusy}>
        {text('please_enter_and_send_to')} {maskedPhone(phone)} {text('verification_code_valid_tip')}
      </PageHead>
      <NRVOtpInputNumber
        label={text('enter_phone_number_verification_code')}
        value={code}
        readOnly={isBusy}
        onChange={value => {
          setCode(value);
          if (value.length === LENGTH && value !== code) onSubmit(value);
        }}
      />
      <div className="login-row">
        <CountdownCodeButton
          autoCountdown
          label={text('retrieve_verification_code_again')}
          countingLabel={seconds => `${seconds}s ${text('retrieve_verification_code_again_later')}`}
          onClick={() => void sendCode(phone)}
        />
      </div>
      <Button type="primary" size="large" block htmlType="submit" disabled={code.length < LENGTH} loading={isBusy}>
        {submitLabel}
      </Button>
      {children}
    </LoginForm>
  );
}

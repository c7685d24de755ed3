/*
 * Takes the six digits sent to a phone and hands them to the caller, either through the form's
 * button or by itself once the code is complete. The typed code lives here, while the attempt
 * belongs to the caller and brings back the busy state and the fault that steer the fields. Asking
 * for another code goes through the same request hook as the phone form and leaves the typed
 * digits as they are.
 */
import { Button } from 'antd';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useText } from '../../texts';
import { CountdownCodeButton } from '../controls/CountdownCodeButton';
import { Field } from '../controls/Field';
import { LoginForm } from '../controls/LoginForm';
import { OtpInput } from '../controls/OtpInput';
import { PageHead } from '../controls/PageHead';
import type { Attempt } from '../useAttempt';
import { maskedPhone, useSMSCodeRequest } from './smsCode';

/**
 * Has to equal the number of boxes in OtpInput, which is left at its default of 6; with a larger
 * number here the code could never be submitted.
 */
const LENGTH = 6;

interface SMSCodePageProps {
  phone: string;
  submitLabel: string;
  attempt: Attempt;
  /** Also called without a click once the last digit is typed. */
  onSubmit: (code: string) => void;
  onBack: () => void;
  children?: ReactNode;
}

/** Asks for the code that was just sent to a phone. */
export function SMSCodePage({ phone, submitLabel, attempt, onSubmit, onBack, children }: SMSCodePageProps) {
  const text = useText();
  // Without a `mark` function a refused number is reported as an alert, since this page has no
  // phone field to mark.
  const sendCode = useSMSCodeRequest();
  const [code, setCode] = useState('');
  const field = useRef<HTMLInputElement>(null);
  const { isBusy, fault } = attempt;
  useEffect(() => {
    if (fault) field.current?.select(); // the next digit replaces the wrong code
  }, [fault]);
  return (
    <LoginForm onSubmit={() => onSubmit(code)}>
      <PageHead title={text('enterVerificationCode')} onBack={onBack} isBusy={isBusy}>
        {text('enterCodeSentTo')} {maskedPhone(phone)} {text('codeValidity')}
      </PageHead>
      <Field attempt={attempt} name="code">
        {({ status, ...marks }) => (
          <OtpInput
            {...marks}
            ref={field}
            label={text('enterVerificationCode')}
            value={code}
            readOnly={isBusy}
            onChange={value => {
              setCode(value);
              // `code` is still the value of this render, so a change that leaves the digits alone
              // sends nothing: a 7 typed at the end of 123456 is cut off again. Correcting one
              // digit of a full code does submit.
              if (value.length === LENGTH && value !== code) onSubmit(value);
            }}
          />
        )}
      </Field>
      <div className="login-row">
        <CountdownCodeButton
          autoCountdown
          label={text('retrieveCodeAgain')}
          countingLabel={seconds => `${seconds}s ${text('untilNextCode')}`}
          onClick={() => {
            field.current?.focus(); // the button will be disabled for a minute
            // The button awaits this answer, and false ends its countdown at once.
            return sendCode(phone);
          }}
        />
      </div>
      <Button type="primary" size="large" block htmlType="submit" disabled={code.length < LENGTH} loading={isBusy}>
        {submitLabel}
      </Button>
      {children}
    </LoginForm>
  );
}

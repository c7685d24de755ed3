import { Button, Input } from 'antd';
import type { ReactNode } from 'react';
import { useText } from '../../texts';
import { Field } from '../controls/Field';
import { LoginForm } from '../controls/LoginForm';
import type { Attempt } from '../useAttempt';
import { useSMSCodeRequest } from './smsCode';

interface PhoneFormProps {
  /** The attempt of the page around the form, which can't be left while that is busy. */
  attempt: Attempt;
  phone: string;
  onChange: (phone: string) => void;
  onCodeSent: () => void;
  /** Runs the request, if need be after asking for the user's consent. */
  guard?: (run: () => void) => void;
  /** Further fields below the button. */
  children?: ReactNode;
}

/** Asks for a phone number and sends a code to it. */
export function PhoneForm({ attempt, phone, onChange, onCodeSent, guard = run => run(), children }: PhoneFormProps) {
  const text = useText();
  const sendCode = useSMSCodeRequest(message => attempt.mark('phone', message));
  const send = async () => {
    if (await sendCode(phone)) onCodeSent();
  };
  return (
    <LoginForm onSubmit={() => guard(() => void attempt.run(send))}>
      <Field attempt={attempt} name="phone">
        {marks => (
          <Input
            {...marks}
            size="large"
            prefix="+86"
            inputMode="numeric"
            autoFocus
            aria-label={text('enterPhoneNumber')}
            placeholder={text('enterPhoneNumber')}
            value={phone}
            readOnly={attempt.isBusy}
            onChange={({ target }) => onChange(target.value.replace(/\D/g, ''))}
          />
        )}
      </Field>
      <Button type="primary" size="large" block htmlType="submit" disabled={!phone} loading={attempt.isBusy}>
        {text('retrieveCode')}
      </Button>
      {children}
    </LoginForm>
  );
}

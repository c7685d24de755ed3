import { Button, Input } from 'antd';
import { useText } from '../../shell/messages';
import { LoginForm } from '../controls/LoginForm';
import { useAction } from '../controls/useAction';
import { useSMSCodeRequest } from './smsCode';

interface PhoneFormProps {
  phone: string;
  onChange: (phone: string) => void;
  onCodeSent: () => void;
  /** Runs the request, at once or once the user has agreed to something. */
  guard?: (run: () => void) => void;
}

/** Asks for the number that a code goes to. */
export function PhoneForm({ phone, onChange, onCodeSent, guard = run => run() }: PhoneFormProps) {
  const text = useText();
  const sendCode = useSMSCodeRequest();
  const [isSending, send] = useAction(async () => {
    if (await sendCode(phone)) onCodeSent();
  });
  return (
    <LoginForm onSubmit={() => guard(() => void send())}>
      <Input
        size="large"
        prefix="+86"
        inputMode="numeric"
        autoFocus
        aria-label={text('inputPhone')}
        placeholder={text('inputPhone')}
        value={phone}
        readOnly={isSending}
        onChange={({ target }) => onChange(target.value.replace(/\D/g, ''))}
      />
      <Button type="primary" size="large" block htmlType="submit" disabled={!phone} loading={isSending}>
        {text('retrieveCode')}
      </Button>
    </LoginForm>
  );
}

/*
 * Shows what the server knows about the user and this machine, collects the missing details and
 * registers the machine. The server's `render_view` decides whether a code has to be typed and
 * over which channel it comes, and `required_field` decides which other fields must be filled.
 * Submitting first looks for a gap and marks it; without one the registration runs as the page's
 * attempt, and success goes on to finish the sign-in. Labels double as field names, which is how a
 * mark finds its field.
 */
import { Button, Input } from 'antd';
import { useId, useState } from 'react';
import { alertManager } from '../../services/alertManager';
import {
  type DeviceRegisterInfo,
  getCurrentTenant,
  getDeviceRegisterCode,
  registerDevice,
} from '../../services/session';
import { LocalStoreManager } from '../../services/stores/localStoreManager';
import { type MessageKey, useText } from '../../texts';
import { CountdownCodeButton } from '../controls/CountdownCodeButton';
import { Field } from '../controls/Field';
import { LoginForm } from '../controls/LoginForm';
import { PageHead } from '../controls/PageHead';
import { deviceRefusalText } from '../failures';
import { useOwnText } from '../texts';
import type { Attempt } from '../useAttempt';
import type { DeviceAttempt } from '../useSignIn';
import './DeviceRegistrationView.css';

/**
 * One row of the form. `onChange` makes it editable and `onGetCode` adds the button that requests
 * a code; the two are independent, so a code field needs both.
 */
interface FieldProps {
  attempt: Attempt;
  /**
   * Also the name under which a fault is marked, so it has to be the key that `submit` passes to
   * `mark`.
   */
  label: MessageKey;
  isRequired?: boolean;
  value?: string;
  /** If missing, the value is only shown. */
  onChange?: (value: string) => void;
  /** Sends the code that has to be typed into this field, if it can. The field then only takes digits. */
  onGetCode?: () => Promise<boolean>;
}

function CodeButtonInputItem({ attempt, label, isRequired, value, onChange, onGetCode }: FieldProps) {
  const text = useText();
  const ownText = useOwnText();
  // Ties the label to the input and lets the code button find the input again; unique per row, as
  // several rows are on the page together.
  const id = useId();
  return (
    <div className="device-field">
      <label htmlFor={id} className={isRequired ? 'device-required' : ''}>
        {text(label)}
      </label>
      <Field attempt={attempt} name={label}>
        {marks => (
          <Input
            {...marks}
            id={id}
            size="large"
            value={value}
            readOnly={attempt.isBusy || !onChange}
            variant={onChange ? 'outlined' : 'filled'}
            required={isRequired}
            placeholder={onChange ? text('pleaseEnter', { message: text(label) }) : text(label)}
            onChange={({ target }) =>
              onChange?.(onGetCode ? target.value.replace(/\D/g, '').slice(0, 6) : target.value)
            }
            suffix={
              onGetCode && (
                <CountdownCodeButton
                  label={text('retrieveCode')}
                  countingLabel={seconds => ownText('retryIn', { seconds })}
                  onClick={() => {
                    document.getElementById(id)?.focus(); // the button will be disabled for a minute
                    return onGetCode();
                  }}
                />
              )
            }
          />
        )}
      </Field>
    </div>
  );
}

/** The forms that ask for a code, with how it is sent and the label of its field. */
const codeForms: Readonly<Record<string, { kind: 'sms' | 'email'; label: MessageKey }>> = {
  'mdm/register_sms': { kind: 'sms', label: 'mobileCode' },
  'mdm/register_email': { kind: 'email', label: 'emailCode' },
};

/** Registers this machine for the enterprise that the user wants to enter. */
export function DeviceRegistrationView({ signIn, info }: { signIn: DeviceAttempt; info: DeviceRegisterInfo }) {
  const text = useText();
  const remarkId = useId();
  // The server's suggestion is just the starting value: an `info` that arrives later doesn't
  // overwrite what the user typed.
  const [deviceName, setDeviceName] = useState(info.device_name ?? '');
  const [verifyCode, setVerifyCode] = useState('');
  const [remark, setRemark] = useState('');
  // Undefined for any other view. The form then has no code field, and the registration is sent
  // without a code.
  const code = codeForms[info.render_view];
  // If the server sends no `required_field`, neither field is mandatory.
  const mustHave = (field: 'device_name' | 'remark') => Boolean(info.required_field?.includes(field));
  const alertFailure = (error: unknown) =>
    alertManager.alert(text('requestError', { message: (error as Error).message }), 'error');

  // Answers in the form the countdown button expects: true keeps it counting, false frees it at
  // once for another try. Errors are caught here, because a rejection would leave the button
  // counting.
  async function getCode(kind: 'sms' | 'email') {
    try {
      const reply = await getDeviceRegisterCode(kind);
      if (reply?.errCode === 0) return true;
      alertManager.alert(text('requestFailed'), 'error');
    } catch (error) {
      alertFailure(error);
    }
    return false;
  }

  // Phone number, email and user code go back as they came in `info`, since the user can't edit
  // them. State 1 is success; state 3 is explained with the enterprise's name; any other reply
  // shows the server's own error text if there is one. Apart from success it answers false.
  async function register() {
    try {
      const reply = await registerDevice({
        deviceName,
        remark,
        verifyCode: code && verifyCode,
        phoneNumber: info.mobile,
        email: info.email,
        userCode: info.user_code,
      });
      // Not awaited inside the try, so a promise from `finish` that rejects isn't reported here as
      // a failed registration.
      if (reply?.state === 1) return signIn.finish();
      if (reply?.state === 3) {
        const { name } = getCurrentTenant() ?? {};
        alertManager.alert(deviceRefusalText(text, 3, name), 'info');
        // With the remembered enterprise gone, `restoreSession` has none to enter, so the next
        // start doesn't lead straight back to this one.
        LocalStoreManager.clearUserLastSelectedEnterpriseId();
      } else alertManager.alert(reply?.error || text('requestFailed'), 'error');
    } catch (error) {
      alertFailure(error);
    }
    return false;
  }

  // Marks one gap at a time and sends nothing until there is none left.
  function submit() {
    // In the order of the page, so that the topmost gap is marked first. Without a code form the
    // second entry has no label, but it isn't required either and is never picked.
    const fields: [label: MessageKey | undefined, isRequired: boolean, value: string][] = [
      ['deviceName', mustHave('device_name'), deviceName],
      [code?.label, Boolean(code), verifyCode],
      ['remarks', mustHave('remark'), remark],
    ];
    // Blanks count as empty. With the name "Desk", a code of "" and a required remark of "  ", the
    // code's label is found and the remark has to wait for the next try. If nothing is missing,
    // the empty array leaves `missing` undefined.
    const [missing] = fields.find(([, isRequired, value]) => isRequired && !value.trim()) ?? [];
    if (missing) signIn.mark(missing, text('pleaseEnter', { message: text(missing) }));
    else void signIn.run(register);
  }

  return (
    <LoginForm className="device-form" onSubmit={submit}>
      <PageHead title={text('deviceRegistration')} onBack={signIn.back} isBusy={signIn.isBusy} />
      <CodeButtonInputItem
        attempt={signIn}
        label="deviceName"
        isRequired={mustHave('device_name')}
        value={deviceName}
        onChange={setDeviceName}
      />
      <CodeButtonInputItem attempt={signIn} label="mobile" value={info.mobile} />
      <CodeButtonInputItem attempt={signIn} label="email" value={info.email} />
      {code && (
        <CodeButtonInputItem
          attempt={signIn}
          label={code.label}
          isRequired
          value={verifyCode}
          onChange={setVerifyCode}
          onGetCode={() => getCode(code.kind)}
        />
      )}
      <div className="device-field">
        <label htmlFor={remarkId} className={mustHave('remark') ? 'device-required' : ''}>
          {text('remarks')}
        </label>
        <Field attempt={signIn} name="remarks">
          {marks => (
            <Input.TextArea
              {...marks}
              id={remarkId}
              rows={2}
              value={remark}
              readOnly={signIn.isBusy}
              placeholder={text('pleaseEnter', { message: text('remarks') })}
              onChange={({ target }) => setRemark(target.value)}
            />
          )}
        </Field>
      </div>
      <Button type="primary" size="large" block htmlType="submit" loading={signIn.isBusy}>
        {text('register')}
      </Button>
    </LoginForm>
  );
}

/*
 * Lists the registered devices and lets the user give one up to make room for this machine. A
 * click on a row merely remembers the device, which opens the confirmation; confirming closes it
 * and runs the removal as the page's attempt, so that the list is inert meanwhile. After a
 * successful removal control passes to the registration step, and after a failure the list stays
 * with an alert.
 */
import { Button, Spin } from 'antd';
import { useState } from 'react';
import { alertManager } from '../../services/alertManager';
import { type DeviceRegisterInfo, getCurrentTenant, unbindingRegisterDevice } from '../../services/session';
import { formatDate } from '../../services/utils/dates';
import { useText } from '../../texts';
import { AlertView } from '../../widgets/AlertView';
import { StateMark } from '../../widgets/StateMark';
import { PageHead } from '../controls/PageHead';
import type { DeviceAttempt } from '../useSignIn';
import './DeviceRegistrationListView.css';

/**
 * Taken from the reply's own type, so that the rows follow it when it changes.
 */
type Device = DeviceRegisterInfo['devices'][number];

/**
 * Shown when the user has as many devices as the enterprise allows: one has to be removed before this one can be
 * registered.
 */
export function DeviceRegistrationListView({ signIn, info }: { signIn: DeviceAttempt; info: DeviceRegisterInfo }) {
  const text = useText();
  const { devices, totalLimit } = info;
  // The device the confirmation asks about; undefined keeps the dialog closed.
  const [leaving, setLeaving] = useState<Device>();

  // Takes the `udid`, not the `device_id` that serves as the key of the rows. Answers false after
  // telling the user about a failure, otherwise whatever opening the registration answers.
  async function unbind(udid: string) {
    try {
      const reply = await unbindingRegisterDevice(udid);
      // Returned without await, so a promise that rejects here goes on to the caller instead of
      // the catch below.
      if (reply?.errCode === 0) return signIn.openRegistration();
      alertManager.alert(text('requestFailed'), 'error');
    } catch (error) {
      alertManager.alert(text('requestError', { message: (error as Error).message }), 'error');
    }
    return false;
  }

  return (
    <>
      <PageHead onBack={signIn.back} isBusy={signIn.isBusy}>
        <StateMark kind="info" className="device-note-mark" />
        {text('deviceLimit', {
          enterprise: getCurrentTenant()?.name ?? '',
          number: totalLimit ?? 0,
          registeredNumber: devices.length,
        })}
      </PageHead>
      <Spin spinning={signIn.isBusy} delay={300}>
        <ul className="device-list" inert={signIn.isBusy}>
          {devices.map(device => (
            <li key={device.device_id}>
              <span className="device-name" title={device.device_name}>
                {device.device_name}
              </span>
              <time>{device.create_time && formatDate(device.create_time, 'yyyy-MM-dd HH:mm:ss')}</time>
              <Button onClick={() => setLeaving(device)}>{text('unbind')}</Button>
            </li>
          ))}
        </ul>
      </Spin>
      <AlertView
        isOpen={Boolean(leaving)}
        danger
        title={text('unbindDeviceConfirm')}
        message={leaving?.device_name}
        cancelTitle={text('cancel')}
        confirmTitle={text('sure')}
        onCancel={() => setLeaving(undefined)}
        onConfirm={() => {
          if (!leaving?.udid) return;
          // This clears the state for the next render; `leaving` in this closure still holds the
          // device, so the line below can read its `udid`.
          setLeaving(undefined);
          void signIn.run(() => unbind(leaving.udid as string));
        }}
      />
    </>
  );
}

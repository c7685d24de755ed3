import { desktop } from '../../../desktop/page';
import type { Enterprise } from '../../../shared/records';
import type { MessageKey } from '../../texts';
import { whileHere } from '../here';
import { ask, send } from '../http/client';
import { logger } from '../logger';
import { once } from '../once';
import { tilo } from './endpoints';
import { getCurrentEnterprise, getMyProfile } from './identity';
import { forceSignOut } from './signOut';
import { session } from './state';

/** Whether this machine may be used for one of the user's enterprises. Fails with the server's reason. */
export async function deviceManagement(enterprise?: Enterprise) {
  const id = enterprise?.id ?? getCurrentEnterprise();
  if (!session.token) return undefined;
  return ask(tilo.deviceState(getMyProfile().id, session.udid, id, { timeoutMs: 30_000 }));
}

const SIGN_OUT_REASONS: Readonly<Record<number, MessageKey>> = {
  0: 'currentDeviceUnbound',
  2: 'currentDeviceDisabled',
  5: 'currentDeviceBlacklisted',
};

/** Signs out where this machine may no longer be used. What isn't a clear answer changes nothing. */
export async function deviceCheck() {
  if (!session.token) return;
  const question = tilo.deviceState(getMyProfile().id, session.udid, getCurrentEnterprise(), { timeoutMs: null });
  const { status, answer, failure } = await whileHere(send(question));
  if (!answer) return logger.error('deviceCheck', status, failure ?? '');
  const { state } = answer;
  if (state !== 1) await forceSignOut('Device Unavailable', SIGN_OUT_REASONS[state] ?? 'currentDeviceNotAvailable');
}

export interface DeviceRegisterForm {
  deviceName: string;
  phoneNumber?: string;
  email?: string;
  remark?: string;
  userCode?: string;
  verifyCode?: string;
}

/** Answers state 1 (registered), 3 (in review), or the server's `error`. */
export async function registerDevice({
  deviceName,
  phoneNumber,
  email,
  remark,
  userCode = '',
  verifyCode,
}: DeviceRegisterForm) {
  const { platform, arch, osType, osRelease, version, isDevelopment } = desktop.facts;
  if (!session.token) return undefined;
  const form = {
    device_name: deviceName,
    phone_number: phoneNumber,
    email,
    remark,
    udid: session.udid,
    user_code: userCode,
    tenant_id: getCurrentEnterprise(),
    device_type: 3,
    device_model: `${platform}_${arch}`,
    os: osType,
    os_version: osRelease,
    resolution: '',
    verify_code: verifyCode,
    app_version: isDevelopment ? '' : version,
  };
  const look = async () => {
    const { state = 0 } = (await deviceManagement()) ?? {};
    return [1, 3].includes(state) && { state, error: undefined };
  };
  return once('register this machine', () => ask(tilo.register(form)), look);
}

/** What the registration has to ask for, or the devices of which one must go first. */
export async function getDeviceRegisterInfo() {
  return session.token && ask(tilo.registerData());
}
/** Sends a code to the user; `errCode` 0 says that it went out. */
export const getDeviceRegisterCode = async (kind: 'sms' | 'email') => session.token && ask(tilo.registerCode(kind));
/** Gives up another device of the user; `errCode` 0 says that it is done. */
export async function unbindingRegisterDevice(udid: string) {
  if (!session.token) return undefined;
  const look = async () => {
    const { devices = [] } = (await getDeviceRegisterInfo()) ?? {};
    return devices.every(device => device.udid !== udid) && { errCode: 0 };
  };
  return once(`unbind ${udid}`, () => ask(tilo.unbind(udid)), look);
}

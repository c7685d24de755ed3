import { record, type UserProfile, words } from '../../../shared/records';
import type { MessageKey } from '../../texts';
import { ask, send } from '../http/client';
import { exchange, hasNoAnswer, post, refusalOf } from '../http/requests';
import { LocalStoreManager } from '../stores/localStoreManager';
import { SettingsStore } from '../stores/settingsStore';
import { binding, passport, type QrLoginState, qrCodes } from './endpoints';
import { getBoundUrl, getLocalStorageKeySuffix } from './identity';
import { BINDING_KEY, type BoundEnterpriseInfo, endSession, session, setSession } from './state';
import { isEncryptedHere, isPasswordOf, passwordEncryptRSA } from './tokens';

/** The user whose token is held; fails with the server's reason. */
export const getProfile = () => ask(passport.profile());

/** Has the passport send a code for a sign-in or a forgotten password. */
export async function retrieveSmsCode(phone: string) {
  const reply = await send(passport.smsCode(phone));
  if (reply.hasAgreed) return { errorCode: 0 } as const;
  if (!reply.data) return { errorCode: 'networkTimeout' } as const; // no reply, or a proxy's
  const codes = { 10901: 'forbidden', 1002: 'noAccount' } as const;
  return { errorCode: codes[Number(refusalOf(reply).code) as keyof typeof codes] ?? 'unknownError' } as const;
}

/** Removes the old password from wherever its owner may have typed it. */
function forgetPassword(owner: UserProfile | undefined, old: string) {
  const last = localStorage.getItem(`username${getLocalStorageKeySuffix()}`) ?? '';
  const isOwn = LocalStoreManager.getRememberedPassword(last) === old;
  for (const name of [owner?.code, owner?.phone, owner?.mail, isOwn && last])
    if (name) LocalStoreManager.removeRememberedPassword(name);
}

/**
 * Sets a new password, proved by an SMS code or, as a change, by the old one. Answers 0 or the passport's code, and
 * nothing where no reply came and the new one doesn't sign in. The token ends with the old password, and the next
 * sign-in doesn't fill that in.
 */
export async function resetPassword(proof: string, password: string, isChange = false) {
  const isEncrypted = isEncryptedHere();
  const sealed = async (secret: string) => (isEncrypted && (await passwordEncryptRSA(secret))) || secret;
  const version = isEncrypted ? 'v1' : 'v0';
  const owner = isChange ? session.profile : await getProfile().catch(() => undefined);
  const reply = await send(
    isChange
      ? passport.password('old', await sealed(proof), await sealed(password), version)
      : passport.password('passcode', proof, await sealed(password), version),
  );
  // After a lost answer the new one is tried once: wrong tries lock the account.
  const isSet = reply.hasAgreed || (hasNoAnswer(reply) && owner?.code && (await isPasswordOf(owner.code, password)));
  if (!isSet) return reply.failure ? undefined : { errorCode: refusalOf(reply).code ?? '' };
  forgetPassword(owner, proof);
  if (isChange) endSession(); // what is refused from now on is no news
  bind();
  return { errorCode: 0 };
}

/** Forgets the token. */
export const bind = () => setSession({ token: undefined });

/** Looks an organisation up by its code; the key of a text says why there is none. */
export async function bindEnterprise(code: string): Promise<BoundEnterpriseInfo | MessageKey> {
  const { status, answer } = await exchange(binding.find(code));
  if (answer) return { ...answer, code };
  return status >= 400 && status < 500 ? 'enterpriseNotFound' : 'bindFailed';
}

/** From now on people sign in at the organisation's passport. */
export function keepBinding(info: BoundEnterpriseInfo) {
  setSession({ bindEnterpriseInfo: info });
  SettingsStore.setData(BINDING_KEY, info);
}
export function unbindEnterprise() {
  setSession({ bindEnterpriseInfo: undefined });
  SettingsStore.deleteData(BINDING_KEY);
}

/** The way of each passport that was asked for it. */
const qrWays = new Map<string, 'otp' | 'rest'>();

/** Nothing where the passport offers no sign-in by QR code, or doesn't say so in time; it is asked again then. */
async function findQrWay() {
  const base = getBoundUrl();
  const known = qrWays.get(base);
  if (known) return known;
  const { answer } = await exchange(passport.capabilities());
  if (!answer) return undefined;
  const way = answer.version === 'v1.0.0' ? 'otp' : 'rest';
  qrWays.set(base, way);
  return way;
}

/** A new QR code for the phone. Fails where the passport doesn't give one. */
export async function retrieveQrCode(): Promise<QrLoginState | undefined> {
  const way = await findQrWay();
  if (!way) return undefined;
  if (way === 'otp') return ask(qrCodes.otp.request());
  const { code, value } = await ask(qrCodes.rest.request());
  return { code, link: value, state: 'CREATED' };
}

/** How far the phone is; nothing where that can't be told now. */
export async function checkQrCodeState(code: string): Promise<QrLoginState | undefined> {
  const way = await findQrWay();
  if (!way) return undefined;
  if (way === 'otp') return (await exchange(qrCodes.otp.state(code))).answer;
  const { answer } = await exchange(qrCodes.rest.state(code));
  return answer && { code, otp: code, state: answer.state };
}

/** Tokens and scripts travel encrypted, or don't leave this machine. */
function isSafeAddress(url: string) {
  if (!URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  return protocol === 'https:' || (protocol === 'http:' && ['localhost', '127.0.0.1', '[::1]'].includes(hostname));
}

/** The script for a light app's own view, by the address in the app's record; "" where there is none. */
export async function getWebViewScript(url: string) {
  if (!session.access_token) return undefined;
  if (!isSafeAddress(url)) return '';
  const { answer } = await exchange(post(null, url, { says: record({ script: words }) }));
  return answer?.script ?? '';
}

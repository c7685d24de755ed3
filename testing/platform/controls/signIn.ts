/*
 * Steers sign-in from the outside: codes, QR codes, accounts, tokens, sessions and device rules.
 */
import type { SignInControl } from '../control';
import type { House } from '../house';
import type { Names } from './names';

export const signInControl = ({ accounts, devices }: House, { person }: Names): SignInControl => ({
  smsCode: async phone => accounts.codeFor(phone) ?? null,
  // Acts on the newest QR code only. Without `who`, the person already attached to it stays.
  moveQrCode: async (state, who) => {
    const qr = accounts.newestQrCode();
    if (!qr) throw new Error('no QR code was asked for');
    Object.assign(qr, { state, person: who ? person(who) : qr.person });
  },
  // Does nothing for a person who has no account.
  setAccount: async (who, changes) => void Object.assign(accounts.list.get(person(who)) ?? {}, changes),
  expireTokens: async () => accounts.expireTokens(),
  endSessions: async who => accounts.signOut(person(who)),
  setTokenLife: async ms => void (accounts.settings.tokenLifeMs = ms),
  setDeviceState: async (who, udid, state) => devices.set(person(who), udid, state),
  // Rules are merged into the existing ones, but `mustRegister` replaces the whole set; leaving it
  // out keeps the old set.
  setDeviceRules: async (rules, mustRegister) => {
    Object.assign(devices.rules, rules);
    if (mustRegister) devices.mustRegister = new Set(mustRegister.map(person));
  },
});

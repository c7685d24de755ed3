import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { alerts } from '../services/notices';
import {
  changeCurrentEnterprise,
  deviceCheck,
  getCurrentTenant,
  getProfile,
  getRoute,
  requestToken,
  AouthorizationManager as session,
  setMachineId,
  signOut,
} from '../services/session';
import { getAutoLoginInfo, saveAutoLoginInfo } from '../services/stores/autoLogin';
import { pause } from '../services/utils/waiting';
import { autoLogin, enterEnterprise, handOver, leaveSession, restoreSession } from './entering';

const DEVICE_STATE = 'POST /api/mdm/v3.0/mdm/check_state';
const LATE_MS = 200;

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage({ people: 10 });
  setMachineId('this machine');
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterAll(() => platform.close());
beforeEach(() => platform.control.behave());

async function signIn(account: number) {
  const { login, password } = platform.accounts[account];
  await requestToken(login, password, 'password');
  const profile = await getProfile();
  if (!profile.enterprise) throw new Error(`${login} has no enterprise`);
  await enterEnterprise(profile, profile.enterprise);
  await handOver();
}

/** What renews the token of the first account; it ends with the renewal. */
const renewing = {
  async 'the main window'() {
    return { done: session.refresh(), giveUp() {} };
  },
  async 'the next start'() {
    const stored = getAutoLoginInfo();
    if (!stored) throw new Error('nobody is remembered');
    saveAutoLoginInfo({ ...stored, authInfo: { ...stored.authInfo, creationDate: Date.now() - 86_400_000 } });
    restoreSession();
    const attempt = new AbortController();
    return { done: autoLogin(attempt.signal, () => {}), giveUp: () => attempt.abort() };
  },
};

const answers = {
  'a new token': { add: {} },
  'a refusal': { status: 401, body: { error: 'invalid_token' } },
  'no answer': { status: 429 },
};

/** What comes before the passport's answer. */
const events = {
  nothing: async () => {},
  'a log-out': signOut,
  async 'a disabled device'() {
    await platform.control.misbehave(DEVICE_STATE, { status: 200, body: { state: 2 } });
    await deviceCheck();
  },
  async 'another enterprise'() {
    const [, other] = session.profile?.enterprises ?? [];
    await changeCurrentEnterprise(other);
  },
  async 'somebody else'(giveUp: () => void) {
    giveUp();
    leaveSession();
    await signIn(1);
  },
};

const nameOf = (id?: number) => ['the first', 'the second'][platform.accounts.findIndex(one => one.id === String(id))];

test.each<
  [
    who: keyof typeof renewing,
    answer: keyof typeof answers,
    event: keyof typeof events,
    /** Who is in now, and whom the next start signs in. */
    now?: string,
    next?: string,
    /** What the user is told: why the session has ended, or that the renewal is late. */
    told?: string,
  ]
>([
  ['the main window', 'a new token', 'nothing', 'the first', 'the first'],
  ['the main window', 'a new token', 'a log-out', 'nobody'],
  ['the main window', 'a new token', 'a disabled device', 'nobody', undefined, 'deviceDisableMessage3'],
  ['the main window', 'a new token', 'another enterprise', 'the first', 'the first'],
  ['the main window', 'a refusal', 'nothing', 'nobody', undefined, 'loginInformationInvalid'],
  ['the main window', 'a refusal', 'a log-out', 'nobody'],
  ['the main window', 'a refusal', 'a disabled device', 'nobody', undefined, 'deviceDisableMessage3'],
  ['the main window', 'a refusal', 'another enterprise', 'nobody', undefined, 'loginInformationInvalid'],
  ['the main window', 'no answer', 'nothing', 'the first', 'the first', 'late'],
  ['the main window', 'no answer', 'a log-out', 'nobody'],
  ['the main window', 'no answer', 'a disabled device', 'nobody', undefined, 'deviceDisableMessage3'],
  ['the main window', 'no answer', 'another enterprise', 'the first', 'the first', 'late'],
  ['the next start', 'a new token', 'nothing', 'the first', 'the first'],
  ['the next start', 'a new token', 'somebody else', 'the second', 'the second'],
  ['the next start', 'a refusal', 'nothing', undefined],
  ['the next start', 'a refusal', 'somebody else', 'the second', 'the second'],
  ['the next start', 'no answer', 'nothing', 'the first', 'the first'],
  ['the next start', 'no answer', 'somebody else', 'the second', 'the second'],
])('%s asks for another token and gets %s, but before comes %s', async (who, answer, event, now, next, told) => {
  await signIn(0);
  const { accounts, addresses, control } = platform;
  const [home, other] = accounts[0].enterprises;
  await control.expireTokens();
  // The enterprise's passport also says that its members' tokens are renewed elsewhere from now on.
  const moved = { passport_url: addresses.boundPassport };
  const fault = { delayMs: LATE_MS, server: 'tenantPassport', ...answers[answer] };
  await control.misbehave('POST /oauth2.0/token', 'add' in fault ? { ...fault, add: moved } : fault);

  const { done, giveUp } = await renewing[who]();
  await pause(LATE_MS / 4);
  await events[event](giveUp);
  await done;

  const kept = getAutoLoginInfo();
  expect(session.end ? 'nobody' : nameOf(session.profile?.id)).toBe(now);
  expect(nameOf(kept?.profile.id)).toBe(next);
  if (kept) expect(kept.authInfo.refresh_token).toBe(session.token?.refresh_token);
  expect(session.end?.reason ?? (alerts.shown.get().length ? 'late' : undefined)).toBe(told);
  if (told === 'late') {
    await signOut();
    expect(alerts.shown.get()).toEqual([]);
  }
  if (event === 'another enterprise') {
    expect(String(getCurrentTenant()?.id)).toBe(other.id);
    expect(getRoute().passport.base_url).toBe(addresses[`tenantPassport/${other.id}`]);
  } else if (who === 'the main window' && event === 'nothing' && answer === 'a new token')
    expect([getRoute().passport.base_url, String(getCurrentTenant()?.id)]).toEqual([addresses.boundPassport, home.id]);
});

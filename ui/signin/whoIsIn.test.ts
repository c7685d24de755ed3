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
  AuthorizationManager as session,
  setMachineId,
  signOut,
} from '../services/session';
import { getAutoLoginInfo, saveAutoLoginInfo } from '../services/stores/autoLogin';
import { pause } from '../services/utils/waiting';
import { autoLogin, enterEnterprise, handOver, leaveSession, restoreSession } from './entering';

const DEVICE_STATE = 'POST /api/mdm/v3.0/mdm/check_state';
const LATE_MS = 300;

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

/** The start after one at which the first account signed in. */
function startAgain(tokenAgeMs: number) {
  const stored = getAutoLoginInfo();
  if (!stored) throw new Error('nobody is remembered');
  saveAutoLoginInfo({ ...stored, authInfo: { ...stored.authInfo, creationDate: Date.now() - tokenAgeMs } });
  restoreSession();
  const attempt = new AbortController();
  return { done: autoLogin(attempt.signal, () => {}), giveUp: () => attempt.abort() };
}

/** What is asked for the first account, and where it ends. */
const questions = {
  'the main window renews': () => ({ done: session.refresh(), giveUp() {} }),
  'a start renews': () => startAgain(86_400_000),
  'a start asks who it is': () => startAgain(0),
};

const answers = {
  yes: {},
  no: { status: 401, body: { error: 'invalid_token' } },
  silence: { status: 429 },
};

/** What comes before the answer. */
const events = {
  'nothing else': async () => {},
  'a log-out': signOut,
  'a disabled device': deviceCheck,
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

const nameOf = (id?: string | number) =>
  ['the first', 'the second'][platform.accounts.findIndex(one => one.id === String(id))];

test.each<
  [
    question: keyof typeof questions,
    answer: keyof typeof answers,
    event: keyof typeof events,
    /** Who is in now, and whom the next start signs in. */
    now?: string,
    next?: string,
    /** What the user is told: why the session has ended, or that the renewal is late. */
    told?: string,
  ]
>([
  ['the main window renews', 'yes', 'nothing else', 'the first', 'the first'],
  ['the main window renews', 'yes', 'a log-out', 'nobody'],
  ['the main window renews', 'yes', 'a disabled device', 'nobody', undefined, 'currentDeviceDisabled'],
  ['the main window renews', 'yes', 'another enterprise', 'the first', 'the first'],
  ['the main window renews', 'no', 'nothing else', 'nobody', undefined, 'loginInformationInvalid'],
  ['the main window renews', 'no', 'a log-out', 'nobody'],
  ['the main window renews', 'no', 'a disabled device', 'nobody', undefined, 'currentDeviceDisabled'],
  ['the main window renews', 'no', 'another enterprise', 'nobody', undefined, 'loginInformationInvalid'],
  ['the main window renews', 'silence', 'nothing else', 'the first', 'the first', 'late'],
  ['the main window renews', 'silence', 'a log-out', 'nobody'],
  ['the main window renews', 'silence', 'a disabled device', 'nobody', undefined, 'currentDeviceDisabled'],
  ['the main window renews', 'silence', 'another enterprise', 'the first', 'the first', 'late'],
  ['a start renews', 'yes', 'nothing else', 'the first', 'the first'],
  ['a start renews', 'yes', 'somebody else', 'the second', 'the second'],
  ['a start renews', 'no', 'nothing else', undefined],
  ['a start renews', 'no', 'somebody else', 'the second', 'the second'],
  ['a start renews', 'silence', 'nothing else', 'the first', 'the first'],
  ['a start renews', 'silence', 'somebody else', 'the second', 'the second'],
  ['a start asks who it is', 'yes', 'nothing else', 'the first', 'the first'],
  ['a start asks who it is', 'yes', 'somebody else', 'the second', 'the second'],
  ['a start asks who it is', 'silence', 'nothing else', 'the first', 'the first'],
])('%s: %s comes after %s', async (question, answer, event, now, next, told) => {
  await signIn(0);
  const { accounts, addresses, control } = platform;
  const [home, other] = accounts[0].enterprises;
  const late = { delayMs: LATE_MS, ...answers[answer] };
  if (question === 'a start asks who it is') await control.misbehave('GET /oauth2.0/profile', { ...late, times: 1 });
  else {
    await control.expireTokens();
    // The enterprise's passport also says that its members' tokens are renewed elsewhere from now on.
    const add = { passport_url: addresses.boundPassport };
    await control.misbehave('POST /oauth2.0/token', { server: 'tenantPassport', add, ...late });
  }

  if (event === 'a disabled device') await control.misbehave(DEVICE_STATE, { status: 200, body: { state: 2 } });

  const { done, giveUp } = questions[question]();
  await pause(0); // until the question is on its way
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
  } else if (question === 'the main window renews' && event === 'nothing else' && answer === 'yes')
    expect([getRoute().passport.base_url, String(getCurrentTenant()?.id)]).toEqual([addresses.boundPassport, home.id]);
});

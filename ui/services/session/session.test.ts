/*
 * Runs the session module through its public functions against a platform that is started once for
 * all tests. The back end of the desktop program is played by memoryPage, which records the
 * messages of the page in `sent` and replies with what a test gave to `answer`. Session, platform
 * and memoryPage are shared, so each test begins with faults lifted, storage emptied and a new
 * sign-in. A typical test puts a fault on an endpoint, runs a request or a session call, and then
 * compares the session, the recorded messages and the calls that the platform counted.
 */
import 'fake-indexeddb/auto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { arrive, here } from '../here';
import { send } from '../http/client';
import { get, post, put } from '../http/requests';
import { alerts } from '../notices';
import { getAutoLoginInfo, saveAutoLoginInfo } from '../stores/autoLogin';
import { pause } from '../utils/waiting';
import {
  autoLoginRefreshToken,
  changeCurrentEnterprise,
  checkClientConfig,
  deviceCheck,
  deviceManagement,
  getDeviceRegisterCode,
  getDeviceRegisterInfo,
  getMyLocalTenantConfig,
  getPcMainTabLastTime,
  getProfile,
  getRoute,
  getTabMenus,
  getToken,
  getWebViewScript,
  registerDevice,
  requestToken,
  AuthorizationManager as session,
  setMachineId,
  setSession,
  signedIn,
  signOut,
  unbindingRegisterDevice,
} from '.';
import { passport } from './endpoints';
import { signIn } from './signIn.fixture';

/**
 * Method and path in one string, the form in which both `misbehave` and `calls` take an endpoint.
 */
const RENEWAL = 'POST /oauth2.0/token';
/**
 * Where just the path is needed, `slice(5)` cuts off "POST " with its five characters.
 */
const DEVICE_STATE = 'POST /api/mdm/v3.0/mdm/check_state';

let platform: Platform;
/**
 * Needs at least two enterprises, since several tests move from the first to the second.
 */
let hero: Platform['accounts'][number];
beforeAll(async () => {
  platform = await startPlatformForPage();
  hero = platform.accounts[0];
  // The platform knows the device by this name: the device tests set its state under it and expect
  // it as `udid`.
  setMachineId('machine 1');
});
afterAll(() => platform.close());
// The order matters: a fault left by the test before would hit the sign-in, and the messages of
// the sign-in itself would be counted if `sent` were emptied earlier. Answers given to memoryPage
// are not taken back here, so tests whose answers would disturb later ones do that at their end.
beforeEach(async () => {
  await platform.control.behave();
  localStorage.clear();
  await logIn();
  memoryPage.sent.length = 0;
});

const logIn = () => signIn(hero);
/**
 * The data of all messages with this name since `sent` was last emptied, in the order of sending.
 * An empty list thus proves that nothing was sent.
 */
const told = (name: string) => memoryPage.sent.filter(message => message.name === name).map(({ data }) => data);
/** How often an endpoint was called while something ran. */
async function count(endpoint: string, run: () => Promise<unknown>) {
  // The difference of two readings, so calls of earlier tests don't matter. Calls to the same
  // endpoint that something else makes meanwhile are counted too.
  const before = (await platform.control.calls(endpoint)).length;
  await run();
  return (await platform.control.calls(endpoint)).length - before;
}

test('the back end gets the session of the chosen enterprise', async () => {
  const [home, other] = hero.enterprises;
  memoryPage.answer('savePath', () => ({ defaultSavePath: '/home/li/Documents' }));
  await signedIn();
  expect(getMyLocalTenantConfig().downloadDir).toBe('/home/li/Documents');
  memoryPage.answer('changeEnterprise', () => {
    void here.call('keepPicture', { url: 'a', typePath: 'Avatar' }); // a picture that is drawn on the way
    return { defaultSavePath: '/home/li' };
  });
  const target = session.profile?.enterprises?.[1];
  if (!target) throw new Error('the first account has two enterprises');
  await changeCurrentEnterprise(target);

  // The expected messages are built after the change, so the comparison also demands that the
  // access token and the `did` are the same before and after it. Ids go out as numbers, though the
  // platform's accounts hold them in another form.
  const [first] = told('signedIn') as { did: string }[];
  const payload = (id: string) => ({
    access_token: session.access_token,
    userProfile: expect.objectContaining({ id: Number(hero.id) }),
    did: first.did,
    currentEnterprise: Number(id),
    route: expect.objectContaining({
      chat: expect.objectContaining({ base_url: platform.addresses[`chat/${id}`] }),
      passport: { base_url: platform.addresses[`tenantPassport/${id}`] },
    }),
  });
  expect(first).toMatchObject(payload(home.id));
  expect(told('changeEnterprise')).toMatchObject([payload(other.id)]);
  // The picture was asked for in the middle of the change and must not have reached the back end
  // by now.
  expect(told('keepPicture')).toEqual([]);
  expect(localStorage.getItem('currentEnterpriseName')).toBe(other.name);
  expect(getMyLocalTenantConfig()).toMatchObject({ downloadDir: '/home/li', saveAsDownloadDir: '/home/li' });

  // Without clusters there are no servers to build a route from, so the change has to fail.
  const unusable = { id: 'x', name: 'x', clusters: [] };
  await expect(changeCurrentEnterprise(unusable)).rejects.toMatchObject({ code: 'invalidRoute' });
  // The back end can turn a session down as well: an `error` in its answer has to come out as an
  // exception with the same code.
  memoryPage.answer('signedIn', () => ({ error: 'invalidRoute' }));
  await expect(signedIn()).rejects.toMatchObject({ name: 'EnterpriseError', code: 'invalidRoute' });
  memoryPage.answer('signedIn', () => undefined);
});

// The lists are compared in full length, so each case expects exactly one enterprise. A name of
// null is replaced by the id as text: 5 becomes '5'.
test.each([
  [undefined, [{ name: '青禾科技' }]],
  [[{ id: 5, name: null }], [{ id: 5, name: '5' }]],
])('of a profile with the enterprises %j all have names, and the current one is there', async (enterprises, known) => {
  await platform.control.misbehave('GET /oauth2.0/profile', { add: { enterprises } });
  expect((await getProfile()).enterprises).toMatchObject(known);
});

// A final 400 is as good as a 200 here: the platform's own answer to an incomplete request shows
// that the repeated one got past the refusal. In the row with two refusals the second 401 goes to
// the caller, with no second renewal.
test("what a refused token leads to is the request's own affair", async () => {
  const path = '/api/sys/v3.0/config/clientConfig';
  const cases = [
    // The request, how often it is refused; how often it is sent, how often the token is renewed, how it ends.
    [get('tilo', path), 1, 2, 1, 200],
    [get('tilo', path, { on401: 'report' }), 1, 1, 0, 401],
    [passport.profile(), 1, 2, 1, 200],
    [post('tilo', DEVICE_STATE.slice(5), { json: {} }), 1, 2, 1, 400],
    [post('tilo', DEVICE_STATE.slice(5), { json: {} }), 2, 2, 1, 401],
    [put('passport', '/console/api/v1/account/password'), 1, 2, 1, 400],
  ] as const;
  for (const [request, times, sent, renewed, status] of cases) {
    const endpoint = `${request.method} ${request.path}`;
    // Each row needs a session of its own, because a renewal soon after another one is held back.
    await logIn();
    await platform.control.misbehave(endpoint, { status: 401, times });
    let reply = { status: 0 };
    let renewals = 0;
    // The two counts are nested, so both cover the same single request; the inner one hands out
    // the reply and the number of renewals through the variables above.
    const calls = await count(endpoint, async () => {
      renewals = await count(RENEWAL, async () => (reply = await send<unknown>(request)));
    });
    expect([calls, renewals, reply.status], endpoint).toEqual([sent, renewed, status]);
    // Also lifts a fault that was not used up, which could otherwise hit the sign-in of the next
    // row: that one asks for the profile too.
    await platform.control.behave();
  }
});

test('requests that meet an expired token share one renewal, and other windows get its outcome', async () => {
  const { token: old, profile } = session;
  if (!old || !profile) throw new Error('nobody is signed in');
  // Stored with the old token, so that the comparison below shows whether the renewal replaced it
  // there as well.
  saveAutoLoginInfo({ authInfo: old, profile });
  const ask = () => send(get('tilo', '/api/sys/v3.0/config/clientConfig'));
  await platform.control.expireTokens();
  const renewals = await count(RENEWAL, async () => {
    // All eight are under way with the same expired token before any of them can have renewed it.
    const replies = await Promise.all(Array.from({ length: 8 }, ask));
    expect(replies.map(({ status }) => status)).toEqual(Array(8).fill(200));
    expect(told('tokenRefreshed')).toEqual([session.token]);
    const authInfo = { ...session.token, creationDate: expect.any(Number) }; // read by the back end's clock
    expect(getAutoLoginInfo()).toEqual({ authInfo, profile });

    const { access_token } = session;
    // The request goes out with the old token once more. It has to end with the token that is
    // already there, which the count around this block confirms: one renewal for all nine
    // requests.
    setSession({ token: old }); // a window that knows nothing of it yet
    expect(await ask()).toMatchObject({ status: 200 });
    expect(session.access_token).toBe(access_token);
  });
  expect(renewals).toBe(1);
  const [last] = (await platform.control.calls(RENEWAL)).slice(-1);
  // The renewal belongs to the passport of the current enterprise, not to the one where the user
  // signed in.
  expect([last.server, last.enterprise]).toEqual(['tenantPassport', hero.enterprises[0].id]);
  expect(session.end).toBeUndefined();
});

test('a page that was loaded anew renews the token that the back end was refused', async () => {
  const { token: held, profile } = session;
  // Leaves the page without token and profile, as after loading, so that it has to take both from
  // the 'oauth' answer.
  session.bind();
  memoryPage.answer('oauth', () => ({ ...held, profile }));
  memoryPage.emit('tokenExpired');
  await expect.poll(() => told('tokenRefreshed')).toHaveLength(1);
  // The back end's own requests with the old one are refused until it has heard of the new one.
  memoryPage.emit('tokenExpired');
  // Nothing announces that a renewal did not happen, so a second one is given time to show itself.
  await new Promise(resolve => setTimeout(resolve, 50));
  expect(told('tokenRefreshed')).toEqual([session.token]);
  memoryPage.answer('oauth', () => undefined);
});

test('a passport may send its tenants elsewhere, and renews a token in the middle of a sign-in too', async () => {
  const body = { access_token: 'a', refresh_token: 'b', expires_in: 1, passport_url: platform.addresses.boundPassport };
  await platform.control.misbehave(RENEWAL, { status: 200, body });
  expect(await session.refresh()).toEqual({ status: 200 });
  // Reading the route matters here beyond the comparison: getCurrentTenantPassportBaseUrl
  // remembers a stored address when it is asked for. After `localStorage.clear()` the same address
  // can come from that memory alone.
  expect(getRoute().passport.base_url).toBe(platform.addresses.boundPassport);
  localStorage.clear(); // the sign-out that follows goes there all the same
  expect(getRoute().passport.base_url).toBe(platform.addresses.boundPassport);
  // Just the first half of a sign-in: there is a new token, but no profile has been fetched for it
  // yet.
  await requestToken(hero.login, hero.password, 'password');
  expect(await session.refresh()).toEqual({ status: 200 });
  // Not where the tokens of whoever was here before are renewed.
  expect((await platform.control.calls(RENEWAL)).at(-1)?.server).toBe('passport');
  expect(session.end).toBeUndefined();
});

test('a server that refuses new tokens too has them renewed more and more rarely', async () => {
  const path = '/api/sys/v3.0/config/clientConfig';
  // Without `times` the fault stays, so even a new token is refused while the renewal itself
  // succeeds.
  await platform.control.misbehave(`GET ${path}`, { status: 401 });
  const ask = () => send(get('tilo', path));
  const renewals = await count(RENEWAL, async () => {
    // The three requests follow each other at once. The first leads to a renewal, the other two
    // come too soon after it.
    for (let times = 0; times < 3; times++) await ask();
  });
  expect(renewals).toBe(1);
  // Until a value is set, the spy passes the real time through. Each step then adds to the value
  // set before, so the clock stands about 15, 30 and 45 seconds later. The renewal at 15 is
  // followed by none at 30 but by one at 45: the wait has grown from at most 15 seconds to more
  // than that.
  const clock = vi.spyOn(performance, 'now');
  for (const [laterMs, isRenewed] of [
    [15_000, true],
    [15_000, false],
    [15_000, true],
  ] as const) {
    const { token } = session;
    clock.mockReturnValue(performance.now() + laterMs);
    await ask();
    // Compares the objects themselves: a renewal puts a new token object in place of the old one.
    expect(session.token !== token).toBe(isRenewed);
  }
  // One that was good for a while doesn't count.
  await platform.control.behave();
  // A 200 is possible only with a new token, so all four steps must renew, including the two of 15
  // seconds in a row, of which the second was held back above.
  for (const laterMs of [40_001, 60_001, 15_000, 15_000]) {
    await platform.control.expireTokens();
    clock.mockReturnValue(performance.now() + laterMs);
    expect((await ask()).status).toBe(200);
  }
  // Gives later tests the real clock back.
  vi.restoreAllMocks();
});

test('only a refusal ends the session; a passport in trouble is asked again, by itself and by a button', async () => {
  const notice = () => alerts.shown.get().at(-1);
  // The second one is a page of the network between.
  for (const [fault, run] of [
    [{ status: 503 }, () => vi.advanceTimersByTime(5000)],
    [{ status: 200, body: {} }, () => notice()?.action?.run()],
  ] as const) {
    await logIn();
    // Has to come before the refresh, which sets the timer of the retry. The other clocks go on as
    // usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { token } = session;
    await platform.control.misbehave(RENEWAL, { ...fault, times: 1 });
    // The status -1 stands for an undecided outcome: the old token stays, the session goes on and
    // a notice tells the user. The fault is used up by this one call, so the retry succeeds.
    expect(await session.refresh()).toEqual({ status: -1 });
    expect([session.token, notice()?.text, session.end]).toEqual([
      token,
      '暂时无法更新登录状态，正在自动重试',
      undefined,
    ]);
    // Must run before the real timers return, since the first case moves the replaced ones forward
    // by five seconds.
    run();
    vi.useRealTimers();
    await expect.poll(() => session.token).not.toBe(token);
    expect(notice()).toBeUndefined();
  }

  await logIn();
  await platform.control.endSessions(hero.login);
  // No status at all, unlike the -1 above: the passport has answered and refused, so token, stored
  // sign-in and session are gone.
  expect(await session.refresh()).toEqual({});
  expect([session.access_token, await getToken()]).toEqual(['', null]);
  expect(session.end).toEqual({ reason: 'loginInformationInvalid' });
  expect(told('refreshTokenFailed')).toHaveLength(1);
  expect(getAutoLoginInfo()).toBeUndefined();
});

test('a window that did not sign in itself takes over the session of the back end', async () => {
  const { token, profile } = session;
  session.bind();
  // A profile without a token is not enough; `getToken` has to fail instead of returning an empty
  // one.
  memoryPage.answer('oauth', () => ({ profile }));
  await expect(getToken()).rejects.toThrow('无法获取用户信息');
  memoryPage.answer('oauth', () => ({ profile, ...token }));
  expect(await getToken()).toBe(token?.access_token);
  expect(session.isExpired()).toBe(false);

  session.bind();
  memoryPage.answer('oauth', () => ({ profile })); // the token was refused before the page was loaded anew
  // `init` doesn't wait for the token. Its failure ends the session later, which is why the reason
  // is polled for.
  if (profile) session.init(profile);
  await expect.poll(() => session.end?.reason).toBe('loginInformationInvalid');
  memoryPage.answer('oauth', () => undefined);
});

test('an automatic sign-in that fails only shows the form', async () => {
  const old = session.token;
  if (!old) throw new Error('nobody is signed in');
  // Moved back by the whole lifetime and one more, so the token counts as expired however recent
  // the sign-in was.
  setSession({ token: { ...old, creationDate: old.creationDate - old.expiresIn - 1 } });
  expect(session.isExpired()).toBe(true);
  expect(await autoLoginRefreshToken()).toEqual(session.token);
  expect(session.isExpired()).toBe(false);

  // The two failures differ for the caller: a server in trouble throws, while a refusal gives
  // undefined. Neither may end the session or report a failed renewal, unlike `session.refresh`.
  await platform.control.misbehave(RENEWAL, { status: 503, times: 1 });
  await expect(autoLoginRefreshToken()).rejects.toMatchObject({ status: 503 });
  await platform.control.misbehave(RENEWAL, { status: 400 });
  expect(await autoLoginRefreshToken()).toBeUndefined();
  expect([told('refreshTokenFailed'), session.end]).toEqual([[], undefined]);
});

test('a signed-in page hears the back end once, however often it starts', async () => {
  const { profile, token } = session;
  if (!profile || !token) throw new Error('nobody is signed in');
  const [home, other] = hero.enterprises;
  // The second call changes the enterprise but must not add listeners again. With two sets of
  // them, each question below would be answered twice.
  session.init(profile, home.id);
  session.init(profile, other.id);
  expect([session.currentEnterprise, localStorage.getItem('currentEnterprise')]).toEqual([other.id, other.id]);
  // The token looks long expired, so the answer to 'getToken' must be a renewed one.
  setSession({ token: { ...token, creationDate: 1 } }); // hosted apps can't renew it
  for (const name of ['getToken', 'getUserInfo', 'getAppLanguage']) memoryPage.emit(name, { key: 'request' });
  await expect.poll(() => told('getTokenAnswer')).toHaveLength(1);
  expect(told('getTokenAnswer')).toEqual([session.access_token]);
  expect(session.access_token).not.toBe(token.access_token);
  expect(told('getAppLanguageAnswer')).toEqual([{ state: 1, data: 'zh-Hans' }]);
  expect(told('getUserInfoAnswer')).toMatchObject([
    {
      state: 1,
      name: hero.name,
      email: hero.mail,
      head: `${getRoute().tilo?.base_url}/img/userhead/${hero.id}`,
    },
  ]);

  // The back end's tokens are laid over the present one with a new creation date. Without that
  // date the old age would stay, and the new token could count as expired at once.
  memoryPage.emit('tokenChanged', { access_token: 'Bearer new', refresh_token: 'new' });
  expect(await getToken()).toBe('Bearer new');
  // `signOut` would stop at this answer. The 'cacheCleaned' listener calls `signOutNow`, which
  // doesn't ask.
  memoryPage.answer('leaveViews', () => false); // it is too late to stay
  memoryPage.emit('cacheCleaned', { type: 'all' });
  await expect.poll(() => told('signOut')).toHaveLength(1);
  memoryPage.answer('leaveViews', () => true);
});

test("a light app's script is asked for where nobody can listen", async () => {
  const { addresses } = platform;
  // Both calls give an empty text, so only the recorded requests tell them apart: the first
  // address is turned down before anything is sent.
  expect(await getWebViewScript('http://apps.example/script')).toBe('');
  expect(await getWebViewScript(`${addresses.apps}/apps/script`)).toBe('');
  expect(told('httpRequest').map(request => (request as { url: string }).url)).toEqual([
    `${addresses.apps}/apps/script`,
  ]);
  session.bind();
  expect(await getWebViewScript(`${addresses.apps}/apps/script`)).toBeUndefined();
});

test('a device that may no longer be used signs out; a server in trouble does not', async () => {
  // A number is the state set for the device, an object is a fault of the endpoint. Cases without
  // a reason must leave the session alone. A state of 2 counts as a verdict when it is the
  // device's state, but not in the body of a 500.
  const cases: [answer: { status?: number; body?: object } | number, reason?: string][] = [
    [1],
    [{ status: 500, body: { message: 'busy' } }],
    [{ status: 500, body: { state: 2 } }],
    [{ status: 401 }],
    [0, 'currentDeviceUnbound'],
    [2, 'currentDeviceDisabled'],
    [3, 'currentDeviceNotAvailable'],
    [5, 'currentDeviceBlacklisted'],
  ];
  for (const [answer, reason] of cases) {
    // The case before may have ended the session.
    await logIn();
    if (typeof answer === 'object') await platform.control.misbehave(DEVICE_STATE, { ...answer, times: 1 });
    else await platform.control.setDeviceState(hero.login, 'machine 1', answer as 0);
    await deviceCheck();
    expect(session.end?.reason, JSON.stringify(answer)).toBe(reason);
  }
  // The chat server refuses the token now. A new one would be another session.
  expect(await count(RENEWAL, session.refresh)).toBe(0);

  // The device is still in state 5 from the last case, so the delayed answer would end this
  // session if it were applied.
  await logIn();
  await platform.control.misbehave(DEVICE_STATE, { delayMs: 100 });
  void deviceCheck();
  arrive(); // in an enterprise that has nothing against the device
  // Longer than the delay of 100 ms, so the late answer has arrived before the session is looked
  // at.
  await new Promise(resolve => setTimeout(resolve, 300));
  expect(session.end).toBeUndefined();
  // Neither `behave` nor a sign-in is relied on to reset the device, and the next test expects
  // state 1.
  await platform.control.setDeviceState(hero.login, 'machine 1', 1);
});

test('another enterprise is asked for its own view of the device', async () => {
  const [, other] = session.profile?.enterprises ?? [];
  expect(await deviceManagement(other)).toEqual({ state: 1 });
  const [last] = (await platform.control.calls(DEVICE_STATE)).slice(-1);
  expect(last).toMatchObject({ enterprise: String(other.id), body: { tenant_id: other.id, udid: 'machine 1' } });
  await platform.control.misbehave(DEVICE_STATE, { status: 500, body: { message: 'too many clients already' } });
  await expect(deviceManagement()).rejects.toThrow('too many clients already');
});

test('a new device is registered with a code, and an old one makes room', async () => {
  expect(await getDeviceRegisterInfo()).toMatchObject({ render_view: 'mdm/register_sms' });
  expect(await getDeviceRegisterCode('sms')).toEqual({ errCode: 0 });
  expect(told('httpRequest').at(-1)).toMatchObject({
    headers: { 'content-type': 'application/x-www-form-urlencoded; charset=UTF-8' },
  });
  // Exists only after the code was requested above.
  const verifyCode = (await platform.control.smsCode(hero.phone)) ?? undefined;
  await platform.control.misbehave('POST /api/mdm/v3.0/device/unbind', { status: 502, times: 1 });
  await expect(unbindingRegisterDevice('machine 1')).rejects.toThrow(); // it is still there
  // The answers are lost: neither code nor device can be used up twice.
  for (const change of ['mdm/device_register', 'device/unbind'])
    await platform.control.misbehave(`POST /api/mdm/v3.0/${change}`, { isCut: true });
  // Both calls have to report success although no answer came back. This differs from the 502
  // above, after which the device was still there and the call had to fail.
  expect(await registerDevice({ deviceName: 'desk', verifyCode })).toEqual({ state: 1 });
  expect(await unbindingRegisterDevice('machine 1')).toEqual({ errCode: 0 });
});

test('the program starts anew at a sign-out, whatever the servers say', async () => {
  // Makes `destroyToken` fail. `sayGoodbye` logs that, and the message to the back end still
  // follows.
  await platform.control.misbehave('GET /api/sys/v3.0/user/sign_out', { status: 500 });
  // The passport takes leave only with a valid one, and the last renewal may have been a moment ago.
  for (const next of [session.refresh, signOut]) {
    // The second round expires a token that was renewed a moment ago. `destroyToken` must get
    // another one nevertheless, or the passport would refuse to end the session.
    await platform.control.expireTokens();
    await next();
  }
  expect(told('signOut')).toHaveLength(1);
  expect(getAutoLoginInfo()).toBeUndefined();
  expect(await send(passport.profile())).toMatchObject({ status: 401 });
  // Sign-outs share this endpoint with plain profile requests and are told apart by `destroy`.
  // `Object` keeps a call without a query from throwing. The last two show the refused attempt and
  // the one repeated after the renewal.
  const ends = (await platform.control.calls('GET /oauth2.0/profile')).filter(({ query }) => Object(query).destroy);
  expect(ends.map(({ status }) => status).slice(-2)).toEqual([401, 200]);
});

test("the tenant's switches stand as they were last, where the server doesn't say them", async () => {
  const endpoint = 'GET /api/sys/v3.0/config/clientConfig';
  const on = { enable_contacts: 1, enable_file_send: 1, enable_image_send: 1 };
  // Two refusals outlast the one renewal, so the check ends with a 401. With nothing stored yet,
  // contacts are off and the other two switches on.
  await platform.control.misbehave(endpoint, { status: 401, times: 2 });
  expect(await checkClientConfig()).toEqual({ ...on, enable_contacts: 0 });
  await vi.waitFor(() => expect(told('tokenRefreshed')).toHaveLength(1));

  await platform.control.setUp({ clientConfig: {} });
  expect(await checkClientConfig()).toEqual({ ...on, enable_contacts: 0 });
  // The values above were filled in for the result, and must not be stored as if the server had
  // said them.
  expect(getMyLocalTenantConfig()).not.toHaveProperty('enable_contacts');
  // Values come in several forms: '1' becomes 1, false becomes 0, and the missing image switch
  // counts as 1.
  await platform.control.setUp({ clientConfig: { enable_contacts: '1', enable_file_send: false } as never });
  const allowed = { ...on, enable_file_send: 0 };
  expect(await checkClientConfig()).toEqual(allowed);
  // A missing switch and one that is null both say nothing, so file sending stays at 0 through all
  // three answers.
  for (const clientConfig of [{}, { enable_contacts: null }, { enable_image_send: 1 }]) {
    await platform.control.setUp({ clientConfig: clientConfig as never });
    expect(await checkClientConfig()).toEqual(allowed);
    expect(getMyLocalTenantConfig()).toMatchObject(allowed);
  }
  await platform.control.misbehave(endpoint, { status: 204, times: 1 });
  expect(await checkClientConfig()).toEqual(allowed);

  await platform.control.misbehave(endpoint, { status: 500, times: 1 });
  // With a 500 everything is on, even file sending, which is stored as 0. The 401 below gives that
  // 0 again, so the stored values were not overwritten.
  expect(await checkClientConfig()).toEqual(on);
  await platform.control.misbehave(endpoint, { status: 401, times: 2 });
  expect(await checkClientConfig()).toEqual({ ...on, enable_file_send: 0 });
});

test('navigation tabs are kept unless there are none, or the user has left the enterprise', async () => {
  const endpoint = 'GET /preference/pc-main-tab/latest';
  expect(await getTabMenus()).toMatchObject({ payload: { tabs: expect.any(Array) } });
  expect(told('dbExecute')).toMatchObject([{ method: 'saveMainTabMenus', data: { tabs: expect.any(Array) } }]);
  expect(getPcMainTabLastTime()).toBeGreaterThan(0);

  await platform.control.misbehave(endpoint, { status: 401, times: 2 });
  // The failure is returned as a value with an `error`, not thrown.
  expect(await getTabMenus()).toMatchObject({ error: expect.objectContaining({ message: 'request expired' }) });

  await platform.control.misbehave(endpoint, { status: 200, body: { payload: { tabs: [] } }, times: 1 });
  expect(await getTabMenus()).toMatchObject({ payload: { tabs: [] } });

  // Not awaited, so that the enterprise changes while the request is under way.
  void getTabMenus();
  setSession({ currentEnterprise: hero.enterprises[1].id });
  await pause(100);
  // Counts over the whole test: the first answer was saved, but not the failure, the empty list or
  // the answer for the enterprise that was left.
  expect(told('dbExecute')).toHaveLength(1);
});

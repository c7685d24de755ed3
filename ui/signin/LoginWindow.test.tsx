/*
 * Drives the whole sign-in window against a test platform: the page sends real requests to it, and
 * a test tells `platform.control` how to answer or fail. A sign-in counts as done when the page
 * sends the `signedIn` message, which `memoryPage` records. One platform serves the whole file,
 * while the stored session, the messages and the faults are reset before each test. Most tests
 * open the window, go through the form with the helpers below and then check the texts, the
 * messages sent and the number of requests.
 */
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { alertManager } from '../services/alertManager';
import { alerts } from '../services/notices';
import {
  AuthorizationManager,
  getProfile,
  requestToken,
  setMachineId,
  setSession,
  unbindEnterprise,
} from '../services/session';
import { LocalStoreManager } from '../services/stores/localStoreManager';
import { Surroundings } from '../widgets/Surroundings';
import { LoginWindow } from './LoginWindow';
import { getLocalLoginInfoWithUserName, saveLoginInfo } from './login/rememberedLogin';
import './SignInPages'; // ready when they are wanted, however busy the machine is

vi.setConfig({ testTimeout: 20_000 }); // other tests may keep the machine busy

const DEVICE_STATE = 'POST /api/mdm/v3.0/mdm/check_state';
const TOKEN = 'POST /oauth2.0/token';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage({ people: 10 });
  // Many tests provoke failures, so warnings and errors are kept out of the test output.
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterAll(() => platform.close());

// Storage, the binding, recorded messages and the answer to `signedIn` all outlive a rendered
// page. If a test left them behind, the next one could sign in by itself or count hand-overs that
// aren't its own.
beforeEach(async () => {
  setMachineId('this machine');
  LocalStoreManager.clearAllCaches();
  unbindEnterprise();
  localStorage.clear();
  memoryPage.sent.length = 0;
  memoryPage.answer('signedIn', () => undefined);
  await platform.control.behave();
});
afterEach(() => {
  alertManager.closeAllAlert();
  cleanup();
});

const open = () =>
  render(
    <Surroundings>
      <LoginWindow />
    </Surroundings>,
  );
const says = (text: string | RegExp) => screen.findByText(text);
/**
 * Sets the whole value in one change event and replaces what was there; it doesn't send single
 * keys.
 */
const type = async (label: string, value: string) =>
  fireEvent.change(await screen.findByLabelText(label), { target: { value } });
const button = (name: string) => screen.findByRole('button', { name });
/** A click does nothing while an attempt runs, and its failure is told just before it ends. */
async function press(label: string) {
  const found = await button(label);
  await waitFor(() => expect(found.className).not.toContain('btn-loading'));
  fireEvent.click(found);
}
/**
 * This is a click, so it toggles: a box that is ticked already would lose its tick.
 */
const agree = async () => fireEvent.click(await screen.findByLabelText('我已阅读并同意'));

async function logIn({ login, password } = platform.accounts[0]) {
  await type('请输入用户名或邮箱', login);
  await type('请输入密码', password);
  await agree();
  await press('登 录');
}
/**
 * The data of the `signedIn` messages since `sent` was last emptied, refused ones included.
 */
const handOvers = () => memoryPage.sent.flatMap(({ name, data }) => (name === 'signedIn' ? [data] : []));
/**
 * `count` is the total and not the increase: a second hand-over in the same test needs `isIn(2)`,
 * unless `sent` was emptied in between.
 */
const isIn = (count = 1) => waitFor(() => expect(handOvers()).toHaveLength(count));
/**
 * The count runs on while a test works, so tests take it before a step and compare the difference.
 */
const callsOf = async (endpoint: string) => (await platform.control.calls(endpoint)).length;

test('Enter signs in from each field, the tick for the agreement among them', async () => {
  open();
  const { login, password, enterprises } = platform.accounts[0];
  await type('请输入用户名或邮箱', login);
  await type('请输入密码', password);
  await agree();
  // No button is pressed here; the list of enterprises can only come from the key.
  fireEvent.keyDown(screen.getByLabelText('我已阅读并同意'), { key: 'Enter' });
  await says(enterprises[1].name);
});

test('a user chooses an enterprise once, and is signed in without a question from then on', async () => {
  const { id, enterprises } = platform.accounts[0];
  const { unmount } = open();
  await logIn();
  await says(enterprises[1].name);
  await press('返回');
  fireEvent.click(screen.getByRole('button', { name: '登 录' })); // and no longer says that it is busy
  await press(enterprises[1].name);
  await isIn();
  // The account lists its ids as text, while the hand-over carries a number.
  expect(handOvers()).toEqual([expect.objectContaining({ currentEnterprise: Number(enterprises[1].id) })]);
  expect(localStorage.getItem('userid')).toBe(id);
  // The session for the next start may be stored a little after the hand-over, so this waits;
  // unmounting earlier could leave the second start without it.
  await waitFor(() => expect(LocalStoreManager.getAutoLoginInfo()).toBeTruthy());
  unmount();

  // Counted before the second start. With t token requests and d device checks so far, the start
  // must end at t and d + 1: the stored token is used as it is, but the device is checked again.
  const before = [await callsOf(TOKEN), await callsOf(DEVICE_STATE)];
  open();
  await isIn(2);
  expect(handOvers()[1]).toMatchObject({ currentEnterprise: Number(enterprises[1].id) });
  // The device's state was asked for together with the profile, and not again.
  expect([await callsOf(TOKEN), await callsOf(DEVICE_STATE)]).toEqual([before[0], before[1] + 1]);
});

const DAY_MS = 86_400_000;

/** Stores what an earlier sign-in leaves for the next start. */
async function keepSession(ageMs: number) {
  const { login, password, enterprises } = platform.accounts[0];
  // The token that is read from AuthorizationManager below comes from this request, so it has to
  // run first.
  await requestToken(login, password, 'password');
  const profile = await getProfile();
  setSession({ profile }); // the enterprise of the last time is kept under it
  const { token } = AuthorizationManager;
  if (!token) throw new Error('no token');
  // Only the stored date is moved back; the server has just issued the token. With 3 * DAY_MS it
  // is dated 259,200,000 ms ago, so the page takes it for three days old.
  LocalStoreManager.saveAutoLoginInfo({ profile, authInfo: { ...token, creationDate: Date.now() - ageMs } });
  LocalStoreManager.saveUserLastSelectedEnterpriseId(enterprises[0].id);
}

// In the device column 1 is a registered device and 0 one that isn't. After three days one token
// request is expected and the start succeeds; after thirty days there is none, and the form
// appears. The last column also tells whether the stored session survives.
test.each<[what: string, ageMs: number, hasEnterprise: boolean, deviceState: number, renewals: number, isIn: boolean]>([
  ['a fresh token', 0, true, 1, 0, true],
  ['an old token, which is renewed', 3 * DAY_MS, true, 1, 1, true],
  ['a token of another month', 30 * DAY_MS, true, 1, 0, false],
  ['a device that is not registered', 0, true, 0, 0, false],
  ['no enterprise of the last time', 0, false, 1, 0, false],
])('the next start with %s', async (_, ageMs, hasEnterprise, deviceState, renewals, succeeds) => {
  await keepSession(ageMs);
  if (!hasEnterprise) LocalStoreManager.clearUserLastSelectedEnterpriseId();
  await platform.control.misbehave(DEVICE_STATE, { add: { state: deviceState } });
  // Counted after `keepSession`, which asks for a token itself.
  const tokenCalls = await callsOf(TOKEN);

  open();
  if (succeeds) await isIn();
  else await says('欢迎使用Tessaly');
  expect(await callsOf(TOKEN)).toBe(tokenCalls + renewals);
  expect(Boolean(LocalStoreManager.getAutoLoginInfo())).toBe(succeeds);
  // Even a start that ends at the form does so without an alert.
  expect(alerts.shown.get()).toEqual([]);
});

test('a start while a server is in trouble keeps the session, says so and goes on when it is back', async () => {
  // Faults at each step of the start: the token, the profile and the device check. Some are plain
  // 503 answers; others come with status 200 but an error code, a broken list of enterprises or an
  // empty body, and must be taken for trouble too, not for a lost session.
  for (const [endpoint, fault] of [
    [TOKEN, { status: 503 }],
    [TOKEN, { status: 200, body: { errCode: 500 } }],
    ['GET /oauth2.0/profile', { status: 503 }],
    ['GET /oauth2.0/profile', { status: 200, body: { errCode: 500 } }],
    ['GET /oauth2.0/profile', { add: { enterprises: [null] } }],
    [DEVICE_STATE, { status: 503 }],
    [DEVICE_STATE, { status: 200, body: {} }],
  ] as const) {
    // `isIn()` below expects exactly one hand-over, so those of earlier rounds have to go.
    memoryPage.sent.length = 0;
    // Three days make the token due for renewal; with a fresh one the faults of the token endpoint
    // would never be met.
    await keepSession(3 * DAY_MS);
    await platform.control.misbehave(endpoint, fault);
    open();
    await says('请求失败');
    expect(LocalStoreManager.getAutoLoginInfo()).toBeTruthy();
    await platform.control.behave();
    await press('重试');
    await isIn();
    expect(screen.queryByRole('button')).toBeNull(); // nobody can turn back any more
    // The next round opens another page in the same document, and the queries would find both.
    cleanup();
  }
  // By its date this token is fresh, so a renewal is tried only after the server has turned it
  // down, and that renewal then meets the 503.
  await keepSession(0);
  await platform.control.expireTokens(); // a server says so, not the clock
  await platform.control.misbehave(TOKEN, { status: 503 });
  open();
  await says('请求失败');
  expect(alerts.shown.get()).toEqual([]); // the page itself says that it tries again
  await press('其他方式登录');
  await says('欢迎使用Tessaly');
  expect(LocalStoreManager.getAutoLoginInfo()).toBeTruthy();
  // Two clicks bring the box back to where it was, yet the stored session is gone: one click off
  // is enough to drop it.
  for (const _ of ['off', 'on']) fireEvent.click(screen.getByLabelText('30天内自动登录')); // for whoever signs in now
  expect(LocalStoreManager.getAutoLoginInfo()).toBeUndefined();
});

test('a wrong password, a lost profile and a refused hand-over leave the form ready for another try', async () => {
  const [account] = platform.accounts;
  // The refusal is an answer to the message, so the message itself is still recorded. That is why
  // the accepted hand-over at the end is the second one.
  memoryPage.answer('signedIn', () => ({ error: 'invalidRoute' }));
  open();
  await logIn({ ...account, password: 'wrong' });
  const fault = await says('账号或密码错误，还剩余4次机会');
  // The field points to the fault's element, so a screen reader tells the fault together with the
  // field.
  expect(screen.getByLabelText('请输入密码').getAttribute('aria-describedby')).toBe(fault.id);

  // With `times: 1` the fault is used up by one request, so the next press gets through without a
  // reset.
  await platform.control.misbehave('GET /oauth2.0/profile', { status: 500, times: 1 });
  await type('请输入密码', account.password);
  // Typing another password takes the old fault away before anything is sent.
  expect(screen.queryByText(/^账号或密码错误/)).toBeNull();
  await press('登 录');
  await says('请求失败');

  await press('登 录');
  await press(account.enterprises[0].name);
  await says('企业路由配置有问题，请联系管理员确认');
  // A refused hand-over must not leave a session for the next start, which would run into the same
  // refusal.
  expect(LocalStoreManager.getAutoLoginInfo()).toBeUndefined();

  memoryPage.answer('signedIn', () => undefined);
  await press(account.enterprises[0].name);
  await isIn(2);
});

test.each([
  [2, '已被禁用，无法使用此设备登录'],
  [3, '正在审核中，请耐心等待'],
  [4, '审批被拒绝'],
  [5, '已被列入黑名单，无法使用此设备登录'],
  [9, '设备检查请求异常，无法使用此设备登录'],
])('a device in state %d is refused, and another enterprise offered', async (state, reason) => {
  const [{ enterprises }] = platform.accounts;
  await platform.control.misbehave(DEVICE_STATE, { add: { state } });
  open();
  await logIn();
  await press(enterprises[0].name);
  // The text names the enterprise first and has to end with the reason. State 9 gets the general
  // text for a failed check, while 2 to 5 have reasons of their own.
  await says(new RegExp(`【${enterprises[0].name}】.*${reason}$`));
});

test('a device check that fails is told with another enterprise to choose, or there with its cause', async () => {
  const [{ login, enterprises }] = platform.accounts;
  open();
  await logIn();
  // The list has to be there before the faults are set, so that they meet the check for the chosen
  // enterprise.
  await screen.findByRole('button', { name: enterprises[0].name });
  // The message in the body picks the text; an answer without one gets the general text. The list
  // stays usable after each failure, so the next round presses the same button.
  for (const [fault, reason] of [
    [{ status: 500, body: { message: 'too many clients already' } }, '服务繁忙'],
    [{ status: 500, body: { message: 'timeout' } }, '网络请求超时'],
    [{ status: 500 }, '请求失败'],
  ] as const) {
    await platform.control.misbehave(DEVICE_STATE, fault);
    await press(enterprises[0].name);
    await says(reason);
  }
  await platform.control.behave();
  // An ended session can't be mended from the list: the user goes back and signs in again, with
  // the form still filled in.
  await platform.control.endSessions(login);
  await press(enterprises[0].name);
  await says('登录信息失效，请重新登录');
  await press('返回');
  await press('登 录');
  await press(enterprises[0].name);
  await isIn();
  cleanup();

  // Without this the next start would sign in by itself. The enterprise of the last time stays
  // stored, so after the password its device check runs at once, with no list on the screen; a
  // failure therefore comes with a button that leads to the other enterprises.
  LocalStoreManager.clearAutoLoginInfo();
  await platform.control.misbehave(DEVICE_STATE, { status: 500 });
  open();
  await logIn();
  await says(/设备检查请求异常，无法使用此设备登录,是否选择其它企业登录$/);
  await press('选择其它企业');
  await platform.control.behave();
  await press(enterprises[1].name);
  // The hand-over from before `cleanup` still counts.
  await isIn(2);
});

test('an SMS code signs in with its last digit, whatever was typed before', async () => {
  // The fourth account is the one whose phone can't sign in by SMS.
  const [{ phone, enterprises }, , , withoutSms] = platform.accounts;
  open();
  fireEvent.click(await screen.findByText('验证码登录'));
  await agree();
  for (const [number, reason] of [
    ['12800000000', '请输入有效的手机号'],
    [withoutSms.phone, '您的手机号不支持短信登录或未注册，请确认'],
  ]) {
    await type('请输入手机号', number);
    await press('获取验证码');
    await says(reason);
  }
  // The dash after the third digit must not make the number invalid.
  await type('请输入手机号', `${phone.slice(0, 3)}-${phone.slice(3)}`);
  await press('获取验证码');

  const code = await screen.findByLabelText('输入手机验证码');
  expect(screen.getByRole('button', { name: /^60s/ }).hasAttribute('disabled')).toBe(true);
  // Seven digits are cut to six, and the sixth one sends the code without a button.
  fireEvent.change(code, { target: { value: '1234567' } });
  await says(/^验证码错误，还剩余\d次机会$/);
  // The wrong code is selected, so that typing replaces it.
  expect(document.activeElement).toBe(code);
  // Both ends of the selection, so [0, 6] means that all six digits are selected.
  const selected = () => [(code as HTMLInputElement).selectionStart, (code as HTMLInputElement).selectionEnd];
  await waitFor(() => expect(selected()).toEqual([0, 6]));
  // With `123456` in the field, a 9 typed after the 2 gives `1293456` with the cursor at 3. The
  // digit behind the cursor is dropped, not the last one, which leaves `129456`.
  fireEvent.change(code, { target: { value: '1293456', selectionStart: 3, selectionEnd: 3 } }); // a 9 into the third box
  expect((code as HTMLInputElement).value).toBe('129456');
  // The field is locked while a full code is being checked, so the next code has to wait.
  await waitFor(() => expect((code as HTMLInputElement).readOnly).toBe(false));
  const sent = String(await platform.control.smsCode(phone));
  fireEvent.change(code, { target: { value: `${sent.slice(0, 3)} ${sent.slice(3)}` } }); // as it is pasted from a message
  await press(enterprises[0].name);
  await isIn();
});

test('a QR code follows the phone, is redeemed once, and can be replaced when it is lost', {
  timeout: 20_000,
}, async () => {
  const [{ login, enterprises }] = platform.accounts;
  // Other tests may have drawn codes already, so `isDrawn` counts from here.
  const codes = await callsOf('POST /oauth2.0/otp');
  const isDrawn = (count: number) =>
    waitFor(async () => expect(await callsOf('POST /oauth2.0/otp')).toBe(codes + count));
  open();
  await press('扫码登录');
  await isDrawn(1);
  // An expired code isn't replaced by itself; the second one is drawn after the press.
  await platform.control.moveQrCode('EXPIRED');
  await press('刷新二维码');
  await isDrawn(2);
  await platform.control.moveQrCode('SCANNED', login);
  await says('请在Tessaly移动端确认登录');

  // The server answers more slowly than the page asks, so several answers say that the phone has confirmed.
  await platform.control.misbehave('POST /oauth2.0/otp/state', { delayMs: 1600 });
  await platform.control.moveQrCode('AUTHORIZED', login);
  // Taken before the page can have seen the confirmation, as the answers now need 1600 ms.
  const tokenCalls = await callsOf(TOKEN);
  await button(enterprises[0].name);
  // Leaves time for the late answers that also say `AUTHORIZED`. Each of them could redeem the
  // code again, but the count may rise by one only.
  await new Promise(resolve => setTimeout(resolve, 1600));
  expect(await callsOf(TOKEN)).toBe(tokenCalls + 1);
});

test('each binding remembers its own names, passwords and consents, and names its organisation', async () => {
  const [{ login, password }, other] = platform.accounts;
  const account = () =>
    ['请输入用户名或邮箱', '请输入密码'].map(label => screen.getByLabelText<HTMLInputElement>(label).value);
  const ticks = () =>
    ['记住密码', '我已阅读并同意'].map(label => screen.getByLabelText<HTMLInputElement>(label).checked);
  open();
  await type('请输入用户名或邮箱', login);
  await type('请输入密码', password);
  fireEvent.click(screen.getByLabelText('记住密码'));
  await press('登 录');
  // Agreeing in this dialog counts as the tick: the form opened next has both boxes ticked.
  await press('确定'); // the agreements, which had not been ticked
  await screen.findByText('可进入以下企业');
  cleanup();

  open();
  expect([account(), ticks()]).toEqual([
    [login, password],
    [true, true],
  ]);
  // A name without a stored login empties the password and clears both ticks, so nothing of the
  // first user carries over to the second.
  await type('请输入用户名或邮箱', other.login);
  expect([account(), ticks()]).toEqual([
    [other.login, ''],
    [false, false],
  ]);

  await press('绑定组织');
  await type('请输入组织代码', platform.bindingCodes[0]);
  await press('绑定');
  await press('确定');
  // The login stored without a binding must not show up under the organisation.
  await waitFor(() => expect(account()).toEqual(['', '']));
  expect(screen.queryByText(/找回密码/)).toBeNull(); // the organisation itself sees to passwords
  fireEvent.click(screen.getByText(/^当前组织：./));
  await press('解绑');
  // The page behind the dialog has a button with the same name, so the search is limited to the
  // dialog.
  fireEvent.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '解绑' }));
  // The first login was kept apart, not deleted, and comes back once the binding is gone.
  await waitFor(() => expect(account()).toEqual([login, password]));
});

test('who forgot the password sets another one with an SMS code', async () => {
  const [other, { phone, login, password }] = platform.accounts;
  // Both names have a remembered password, to show later that only the one that was reset is
  // forgotten.
  for (const [name, old] of [
    [login, password],
    [other.login, other.password],
  ] as const)
    saveLoginInfo({ username: name, password: old, isPasswordRemembered: true, hasAgree: true });
  open();
  fireEvent.click(await screen.findByText(/找回密码/));
  await type('请输入手机号', phone);
  await press('获取验证码');
  const code = await screen.findByLabelText('输入手机验证码');
  // A refusal for too many requests isn't a wrong code and has its own text; the next code is
  // checked as usual.
  await platform.control.misbehave(TOKEN, { status: 429, times: 1 });
  fireEvent.change(code, { target: { value: '111111' } });
  await says('登录失败，请稍后再试');
  fireEvent.change(code, { target: { value: '000000' } });
  await says(/^验证码错误/);
  fireEvent.change(code, { target: { value: String(await platform.control.smsCode(phone)) } });

  // Spaces alone count as empty, but a space at the end makes two entries differ. `abcdefg1` has
  // eight characters and is refused, while `abc_efg1`, as long but with an underscore, passes;
  // `Abcdef1` is one character short. The row that succeeds has to be the last, as the form is
  // done with after it.
  for (const [first, second, answer] of [
    [' ', ' ', '请输入新密码'],
    ['Abcdefg1', 'Abcdefg1 ', '您两次输入的密码不一致，请重新输入'],
    ['abcdefg1', 'abcdefg1', /^密码长度须为8-16位/],
    ['Abcdef1', 'Abcdef1', /^密码长度须为8-16位/],
    [password, password, '新密码与历史密码重复，请重新设置'],
    ['abc_efg1', 'abc_efg1', '密码设置成功'],
  ] as const) {
    await type('请输入新密码', first);
    await type('请再次输入新密码', second);
    await press('保存');
    await says(answer);
  }
  // The old password no longer works, so its remembered copy is emptied; the other user's stays.
  expect([login, other.login].map(name => getLocalLoginInfoWithUserName(name).password)).toEqual(['', other.password]);
  await logIn({ ...platform.accounts[1], login, password: 'abc_efg1' });
  await says('可进入以下企业');
});

test('a device is registered after another one has made room', async () => {
  const [, , account] = platform.accounts;
  const [{ name }] = account.enterprises;
  // One device is allowed and the old laptop takes that place, so this machine can't register
  // until it is unbound.
  await platform.control.setDeviceRules({ limit: 1, isReviewed: true });
  await platform.control.setDeviceState(account.login, 'old laptop', 1);
  open();
  await logIn(account);
  await press(name);
  await says(`【${name}】仅支持注册1台设备，已注册1台，解绑后可重新注册`);
  await press('解绑');
  await press('确定');
  await button('注 册');
  await press('返回'); // leads past the device list, which is no longer needed
  await press(name);

  // The form tells one gap at a time: first the missing name, then the missing code.
  await press('注 册');
  await says('请输入设备名称');
  await type('设备名称', 'desk');
  await press('注 册');
  await says('请输入手机验证码');
  await platform.control.misbehave('POST /api/mdm/v3.0/mdm/sendRegisterMsg', { status: 500, times: 1 });
  await press('获取验证码');
  await says(/^请求异常/);
  await press('获取验证码'); // no code went out, so there is none to wait for
  // The press returns before the request has reached the platform, so the code is asked for until
  // there is one.
  await waitFor(async () => expect(await platform.control.smsCode(account.phone)).toBeTruthy());
  await type('手机验证码', '1');
  await press('注 册');
  await says('验证码错误');
  await type('手机验证码', String(await platform.control.smsCode(account.phone)));
  await press('注 册');
  await says(`你的设备在【${name}】中正在审核中，请耐心等待`);

  // The form stays open while the device is under review, so pressing again after the rules have
  // changed is enough to get in, without another code.
  await platform.control.setDeviceRules({ limit: 2, isReviewed: false });
  await press('注 册');
  await isIn();
});

test('who may not use this machine in the enterprise of the last time comes to the others', async () => {
  const REGISTRATION = 'POST /app/mdm/v3.0/loadForRegisterData';
  const [{ login, enterprises }] = platform.accounts;
  const [last, other] = enterprises;
  // Starts over with one fault. The stored session is cleared so that the form appears, and
  // `behave` comes before `misbehave` because it would otherwise take away the new fault as well.
  const again = async (answer: object, endpoint = REGISTRATION) => {
    cleanup();
    AuthorizationManager.bind();
    LocalStoreManager.clearAutoLoginInfo();
    open();
    await platform.control.behave();
    await platform.control.misbehave(endpoint, answer);
    await logIn();
  };
  // Needed for the enterprise of the last time, which it sets to the first one, `last` here.
  await keepSession(0);
  // The name is the machine id set before each test. State 0 means not registered, so the page
  // goes on to ask for the registration data.
  await platform.control.setDeviceState(login, 'this machine', 0);

  // A null list of devices is read as an empty one, hence 0 registered devices in the text.
  await again({ add: { render_view: 'mdm/unbind', devices: null } });
  await says(new RegExp(`^【${last.name}】仅支持.*已注册0台`));
  await press('返回');
  await button(other.name);

  await again({ status: 500 });
  await says(/^请求异常/);
  // The failure ends at the form, and the next press offers the list, so a broken enterprise of
  // the last time can't block the way to the others.
  await press('登 录');
  await button(other.name);

  // Gives the ids 1 and 2 with the names 360 and null: a number has to be shown as text, and a
  // missing name must not break the list.
  const named = [360, null].map((name, index) => ({ id: index + 1, name }));
  await again({ add: { enterprises: named } }, 'GET /oauth2.0/profile');
  await button('360');

  // Fields of the wrong type are told as a failed request instead of breaking the page.
  await again({ add: { required_field: 5, devices: 'none' } });
  await press(last.name);
  await says(/^请求异常/);

  await platform.control.misbehave(REGISTRATION, { add: { render_view: null } });
  await press(last.name);
  await says('请求失败');
  // The state comes as text here and still counts as registered.
  await platform.control.misbehave(DEVICE_STATE, { add: { state: '1' } });
  await press(other.name);
  await isIn();
  // The platform outlives this test, so the state 0 set above is taken back.
  await platform.control.setDeviceState(login, 'this machine', 1);
});

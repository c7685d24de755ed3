import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { OnlineLogEntry } from '../../shared/records';
import { type BackEnd, openBackEnd } from '../../testing/backEnd';
import { pathWithoutPings } from '../../testing/pings';
import { type Platform, startPlatform } from '../../testing/platform';
import { signIn } from '../../testing/signIn';
import { soon } from '../../testing/soon';

let platform: Platform;
let backEnd: BackEnd;
let me: string;
beforeAll(async () => {
  platform = await startPlatform();
  me = platform.accounts[0].id;
});
afterAll(() => platform.close());
beforeEach(() => void (backEnd = openBackEnd(platform)));
afterEach(async () => {
  await platform.control.behave();
  await backEnd.close();
});

/** What the page was told of the link, each as "status kind". */
const statuses = () =>
  backEnd.told('linkChanged').map(state => Object.values(state as Record<string, string>).join(' '));
const connected = () => soon(() => expect(statuses().at(-1)).toBe('connected none'));

const refuseRegistrations = (status: number) => platform.control.misbehave('POST /client', { status });

test.each([
  {
    what: 'the registry refuses the token',
    cause: async () => {
      await refuseRegistrations(401);
      backEnd.page.tell('reconnect', { isUserReconnect: false });
    },
    told: ['connecting none', 'disconnected socket_login_info_invalid'],
    isTokenExpired: true,
  },
  {
    what: 'the chat server refuses the token of an open link',
    cause: () => platform.control.tellLink(me, 'status', { code: 401 }),
    told: ['unconnected socket_login_info_invalid'],
    isTokenExpired: true,
  },
  {
    what: 'the chat server refuses the token when the link comes back',
    cause: async () => {
      await platform.control.expireTokens();
      await platform.control.cutLink(me);
    },
    told: ['unconnected socket_connected_fail', 'connecting none', 'unconnected socket_login_info_invalid'],
    isTokenExpired: true,
  },
  {
    what: 'the chat server has a trouble of its own',
    cause: () => platform.control.tellLink(me, 'status', { code: 500 }),
    told: ['unconnected socket_connected_fail'],
    isTokenExpired: false,
  },
  {
    what: 'the chat server wants its clients to come anew',
    cause: () => platform.control.tellLink(me, 'close'),
    told: ['connecting none', 'connected none'],
    isTokenExpired: false,
  },
  {
    what: 'the user tries again and again while the registry fails',
    cause: async () => {
      await refuseRegistrations(500);
      backEnd.page.tell('reconnect', { isUserReconnect: false });
      for (const count of [1, 2, 3]) {
        await soon(() => expect(statuses().filter(text => text.startsWith('disconnected'))).toHaveLength(count));
        backEnd.page.tell('reconnect', { isUserReconnect: true });
      }
    },
    told: [
      'connecting none',
      'disconnected socket_connected_fail',
      'connecting none',
      'disconnected connected_fail_try_again_later ',
      'connecting none',
      'disconnected connected_fail_login_again',
      'connecting none',
      'disconnected socket_connected_fail',
    ],
    isTokenExpired: false,
  },
])('$what', async ({ cause, told, isTokenExpired }) => {
  await backEnd.signIn();
  await connected();
  await soon(() => expect(backEnd.told('organizationInit')).toHaveLength(1)); // the directory would report the token too
  await cause();
  await soon(() => expect(statuses().slice(1)).toEqual(told));
  expect(backEnd.told('tokenExpired')).toHaveLength(isTokenExpired ? 1 : 0);
  const state = await backEnd.page.call('linkState');
  expect(Object.values(state ?? {}).join(' ')).toBe(told.at(-1));
});

const CONNECT_ERROR = { action: { status: 503, errcode: 'ConnectError' } };
const question = { tracer: 'pc_ws_query_get_1', action: { method: 'get', path: '/message/m1' } } as const;

test('no request waits for a link that is gone', async () => {
  const { page, desktop } = backEnd;
  await backEnd.signIn();
  await connected();
  await platform.control.misbehave('get /message/{id}', { isSilent: true });
  const answer = page.call('queryChat', question);
  await soon(async () => expect(await platform.control.calls('get /message/{id}')).toHaveLength(1));
  desktop.emit('lock');
  expect(await answer).toEqual(CONNECT_ERROR);
  expect(await page.call('linkState')).toEqual({ status: 'connected', socketError: 'none' });
  desktop.emit('resume'); // the user isn't back yet
  expect(statuses()).toHaveLength(1);
  for (const event of ['unlock', 'resume'] as const) {
    desktop.emit(event);
    expect(statuses().at(-1)).toBe('connecting none');
    await connected();
  }
});

test('after a lock the link comes back once, when the desktop says so or somebody is there', async () => {
  const { page, desktop, main } = backEnd;
  await backEnd.signIn();
  await connected();
  const ask = async (name: 'queryChat' | 'sendToChat') =>
    expect(await page.call(name, question)).toEqual(CONNECT_ERROR);
  const cameBack = [() => desktop.emit('unlock'), () => main.focus(), () => ask('queryChat'), () => ask('sendToChat')];
  for (const comeBack of cameBack) {
    main.blur();
    const before = statuses().length;
    for (const event of ['lock', 'lock'] as const) desktop.emit(event);
    await comeBack();
    await connected();
    desktop.emit('unlock');
    expect(statuses().slice(before)).toEqual(['connecting none', 'connected none']);
  }
});

test('a reply is dealt with before what the server said after it, though both arrive in one go', async () => {
  const { page, linkManager } = backEnd;
  await backEnd.signIn();
  await connected();
  await platform.control.misbehave('get /message/{id}', { isSilent: true });
  const order: string[] = [];
  void page.call('queryChat', question).then(() => order.push('reply'));
  page.on('appBadges', () => order.push('push'));
  linkManager.socket?.onChat({ action: { status: 200 }, headers: { tracer: question.tracer } });
  linkManager.socket?.onChat({ action: { method: 'put', path: '/unread-count' }, body: { content: {} } });
  await soon(() => expect(order).toEqual(['reply', 'push']));
});

test('a link that is replaced while it registers never connects', async () => {
  const { refresh_token } = await backEnd.signIn();
  await connected();
  const { access_token } = await signIn(platform);
  const registrations = () => platform.control.calls('POST /client');
  const earlier = (await registrations()).length;
  await platform.control.misbehave('POST /client', { delayMs: 500, times: 1 });
  backEnd.page.tell('reconnect', { isUserReconnect: false });
  await soon(async () => expect(await registrations()).toHaveLength(earlier + 1));
  backEnd.page.tell('tokenRefreshed', { access_token, refresh_token, creationDate: Date.now(), expiresIn: 1000 });
  await connected();
  await soon(async () => expect((await registrations()).map(({ status }) => status)).not.toContain(0));
  await new Promise(resolve => setTimeout(resolve, 200)); // time enough to connect
  expect(statuses()).toEqual(['connected none', 'connecting none', 'connecting none', 'connected none']);
});

test.each([
  ['the machine has slept, though nothing says so', () => vi.useFakeTimers({ toFake: ['hrtime'] })],
  ['somebody asks for something', () => backEnd.page.call('queryChat', question)],
  ['the user is back at the window', () => backEnd.linkManager.socket?.checkStatusAndReConnect()],
])('a connection that died without a word is replaced when %s', async (_, notice) => {
  await backEnd.signIn();
  await connected();
  await platform.control.freezeLink(me);
  void notice();
  await vi.waitFor(() => expect(statuses().slice(-2)).toEqual(['connecting none', 'connected none']), 10_000);
  vi.useRealTimers();
});

test('a connection that is back is not dropped for what the one before it left unanswered', async () => {
  await backEnd.signIn();
  await connected();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  void backEnd.page.call('queryChat', question);
  await platform.control.cutLink(me);
  await soon(() => expect(statuses().slice(-2)).toEqual(['connecting none', 'connected none']));
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  expect(statuses().at(-1)).toBe('connected none');
});

test('a slow connection is not taken for a dead one while it brings something long', async () => {
  await platform.control.setLine({ bytesPerSecond: 250_000 });
  await backEnd.signIn();
  await connected();
  await platform.control.setLine({});
  const [{ id }] = await platform.control.conversations(me);
  await platform.control.write(me, id, 'long '.repeat(400_000));
  await backEnd.page.call('queryChat', question);
  expect(statuses()).toEqual(['connected none']);
});

test('a link that stands proves the network, where pings are blocked and the passport is down', async () => {
  vi.stubEnv('PATH', pathWithoutPings(backEnd.home));
  const payload = await signIn(platform);
  (payload.route.passport as { base_url: string }).base_url = 'http://127.0.0.1:1';
  await backEnd.page.call('signedIn', payload);
  await soon(() => expect(backEnd.told('networkChecked')).toEqual([{ isNetworkAvailable: true }]));
  vi.unstubAllEnvs();
});

test('the link comes back by itself once a server that refused it takes it again', async () => {
  await backEnd.signIn();
  await connected();
  await platform.control.refuseLink(me, 60_000, '503 - too busy');
  const failed = 'unconnected socket_connected_fail';
  await soon(() => expect(statuses()).toEqual(['connected none', failed, 'connecting none', failed]));
  await platform.control.behave();
  await connected();
});

/** Lets the time pass faster than it does; what connections carry takes its own. */
async function passTime() {
  await vi.advanceTimersByTimeAsync(200);
  for (const end = Date.now() + 5; Date.now() < end; ) await new Promise(setImmediate);
}

test('where the server is too far away to answer soon, the link is dropped once, and then stays', async () => {
  await backEnd.signIn();
  await connected();
  await platform.control.setLine({ delayMs: 3000 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  backEnd.page.tell('reconnect', { isUserReconnect: false });
  for (let passed = 0; passed < 90_000; passed += 200) {
    if (passed % 15_000 === 0) void backEnd.page.call('queryChat', question);
    await passTime();
  }
  vi.useRealTimers();
  await platform.control.setLine({});
  const again = ['connecting none', 'connected none'];
  expect(statuses().slice(1)).toEqual([...again, ...again]);
});

const attempts = () =>
  (backEnd.told('onlineLog') as OnlineLogEntry[]).flatMap(({ errorInfo }) => errorInfo.attemptNum ?? []);

test('in a long outage the page hears once that the link is being opened, so that the user can try by hand', async () => {
  await backEnd.signIn();
  await connected();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await platform.control.refuseLink(me, 3600_000);
  while (attempts().length <= 15) await passTime();
  vi.useRealTimers();
  const opening = () => statuses().filter(text => text === 'connecting none');
  expect(opening()).toHaveLength(1);
  backEnd.page.tell('reconnect', { isUserReconnect: true });
  expect(opening()).toHaveLength(2);
});

test('the page hears of every second failed attempt; after ten the link rests a little and is set up anew', async () => {
  const fading = await startPlatform({ people: 10 });
  await backEnd.close();
  backEnd = openBackEnd(fading);
  await backEnd.signIn();
  await connected();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await fading.close();
  while (attempts().length <= 10) await passTime();
  const failed = 'unconnected socket_connected_fail';
  expect(statuses().slice(1)).toEqual([failed, 'connecting none', failed, failed, failed, failed, failed]);
  while (statuses().at(-1) === failed) await passTime();
  vi.useRealTimers();
  expect(statuses().at(-1)).toBe('disconnected socket_connected_fail');
});

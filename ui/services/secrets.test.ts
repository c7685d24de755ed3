import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import type { HttpReply, HttpRequest } from '../../shared/records';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { logger } from './logger';
import {
  autoLoginRefreshToken,
  checkClientConfig,
  checkQrCodeState,
  deviceCheck,
  deviceManagement,
  getProfile,
  getTabMenus,
  getWebViewScript,
  registerDevice,
  requestToken,
  resetPassword,
  retrieveSmsCode,
  AuthorizationManager as session,
  setSignedInData,
  signOut,
} from './session';
import { LocalStoreManager } from './stores/localStoreManager';

let platform: Platform;
beforeAll(async () => void (platform = await startPlatformForPage()));
afterAll(() => platform.close());

test('no log line, report, failure or plain file tells a password, a code or a token, whatever the servers do', async () => {
  const { control, settings, accounts } = platform;
  const [hero, other] = accounts;
  const written: string[] = [];
  const write = (...values: unknown[]) => void written.push(values.join(' '));
  for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(write);
  let breakDown: ((url: string) => HttpReply) | undefined;
  const { page } = memoryPage;
  const call = page.call as (name: string, data?: unknown) => Promise<unknown>;
  page.call = (async (name: string, data?: unknown) => {
    if (name !== 'httpRequest') return call(name, data);
    const { url, body } = data as HttpRequest;
    if (url.startsWith(settings.pages.statisticsUrl)) write(body);
    return breakDown?.(url) ?? call(name, data);
  }) as typeof page.call;

  const wrongPassword = 'Wrong&pass1';
  const secrets = new Set([settings.pages.passportCredential, hero.password, wrongPassword]);
  const signIn = async () => {
    await requestToken(hero.login, hero.password, 'password');
    setSignedInData(await getProfile());
    const { access_token = '', refresh_token = '' } = session.token ?? {};
    secrets.add(access_token.replace('Bearer ', '')).add(refresh_token);
    await retrieveSmsCode(other.phone);
    const code = (await control.smsCode(other.phone)) ?? '';
    secrets.add(code);
    return code;
  };
  const roads: ((code: string) => unknown)[] = [
    () => requestToken(other.login, wrongPassword, 'password'),
    code => requestToken(other.phone, code, 'verifyCode'),
    code => resetPassword(code, wrongPassword),
    () => resetPassword(hero.password, wrongPassword, true),
    code => checkQrCodeState(code),
    () => getProfile(),
    () => session.refresh(),
    () => autoLoginRefreshToken(),
    () => deviceManagement(),
    () => deviceCheck(),
    code => registerDevice({ deviceName: 'desk', verifyCode: code }),
    () => checkClientConfig(),
    () => getTabMenus(),
    () => getWebViewScript(`${platform.addresses.apps}/apps/script`),
    () => LocalStoreManager.saveRememberedPassword(hero.login, hero.password),
    () => signOut(),
  ];
  const echo = () => ({ message: session.access_token, ...session.token });
  const worlds: (() => unknown)[] = [
    () => (breakDown = url => ({ status: 0, failure: 'interrupted', message: url })),
    () => control.misbehave('*', { status: 500, body: echo() }),
    () => control.misbehave('*', { status: 401, body: echo() }),
    () => {}, // the last one, since it changes passwords
  ];
  for (const turnInto of worlds)
    for (const take of roads) {
      breakDown = undefined;
      await control.behave();
      const code = await signIn();
      await turnInto();
      await Promise.resolve(take(code)).catch(error => logger.error('failed', error, { ...error }));
      await control.setAccount(hero.login, { password: hero.password });
    }

  write(JSON.stringify(localStorage));
  for (const { name, data } of memoryPage.sent)
    if (name === 'setSetting' && (data as { store: string }).store === 'config') write(JSON.stringify(data));
  const all = written.join('\n').replace(/\d{7,}/g, ''); // times, in which any code may stand by chance
  for (const trace of ['no token', '刷新tocken请求失败', 'no reply', 'userid']) expect(all).toContain(trace);
  const isTold = (secret: string) => all.includes(secret) || all.includes(encodeURIComponent(secret));
  expect([...secrets].filter(isTold)).toEqual([]);
  expect(secrets.size).toBeGreaterThan(100);
});

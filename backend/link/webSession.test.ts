import { afterAll, beforeAll, expect, test } from 'vitest';
import type { WebSession } from '../../desktop/types';
import type { SignInPayload } from '../../shared/records';
import { type BackEnd, openBackEnd } from '../../testing/backEnd';
import { type Platform, startPlatform } from '../../testing/platform';
import { soon } from '../../testing/soon';

let platform: Platform;
let backEnd: BackEnd;
let payload: SignInPayload;
beforeAll(async () => {
  platform = await startPlatform({ people: 10 });
  backEnd = openBackEnd(platform);
  payload = await backEnd.signIn();
  await soon(() => expect(backEnd.configManager.quickAuthStatus).toBe('success'));
});
afterAll(async () => {
  await backEnd.close();
  await platform.close();
});

/** The hook that was set last. */
const hook = <Name extends 'setHeaderHook' | 'setRedirectHook'>(name: Name) =>
  backEnd.desktop.asked.filter(({ what }) => what === name).at(-1)?.with as Parameters<WebSession[Name]>;

const AUDIO = 'https://chat.test/voice?response-content-type=audio';
test.each<{ url?: string; headers: Record<string, string>; added: ('authorization' | 'x-bexa-current-enterprise')[] }>([
  { headers: {}, added: ['authorization', 'x-bexa-current-enterprise'] },
  { headers: { Authorization: 'its own' }, added: ['x-bexa-current-enterprise'] },
  { headers: { 'X-Bexa-Current-Enterprise': '1' }, added: ['authorization'] },
  { url: AUDIO, headers: {}, added: ['x-bexa-current-enterprise'] },
])('a page’s request to the platform with $headers gets $added', ({ url = 'https://chat.test/', headers, added }) => {
  const [patterns, headersFor] = hook('setHeaderHook');
  const values = {
    authorization: payload.access_token,
    'x-bexa-current-enterprise': String(payload.currentEnterprise),
  };
  expect(patterns).toContain(`${payload.route.chat?.base_url}/api/v1/channel/*/file/request?*`);
  expect(headersFor({ url, headers })).toEqual(Object.fromEntries(added.map(name => [name, values[name]])));
});

test('a hosted app that asks for a sign-in gets its user back with a code', async () => {
  const [patterns, target] = hook('setRedirectHook');
  const authorize = `${payload.route.passport.base_url}/oauth2.0/authorize`;
  expect(patterns).toEqual([`${authorize}?*`]);
  const app = `${payload.route.chat?.base_url}/home?tab=1`;
  const asked = `${authorize}?client_id=app%26response_type%3Dtoken&redirect_uri=${encodeURIComponent(app)}`;
  expect(await target(asked)).toMatch(/^http:.*\/home\?tab=1&code=\w+$/);
  expect(await target(`${asked}&state=a%26b`)).toMatch(/&code=\w+&state=a%26b$/);
  const [call] = await platform.control.calls('GET /oauth2.0/quick_authz_code');
  expect(call.query).toEqual({ response_type: 'code', client_id: 'app&response_type=token', redirect_uri: app });

  const calls = async () => (await platform.control.calls('GET /oauth2.0/quick_authz_code')).length;
  const before = await calls();
  expect(await target(`${authorize}?client_id=app&redirect_uri=https%3A%2F%2Fevil.test`)).toBeUndefined();
  expect(await calls()).toBe(before);

  for (const fault of [{ status: 500 }, { status: 200, body: { redirect_uri: { a: 1 } } }]) {
    await platform.control.misbehave('GET /oauth2.0/quick_authz_code', { ...fault, times: 1 });
    expect(await target(asked)).toBeUndefined();
  }
});

test('the addresses of sign-ins are asked for again only after a failure', async () => {
  const { linkManager, page, configManager } = backEnd;
  const INFO = 'GET /rest/api/v0/ext/info';
  const earlier = (await platform.control.calls(INFO)).length;
  const askWith = async (status: number, body?: object | string) => {
    await platform.control.misbehave(INFO, { status, body, times: 1 });
    await linkManager.setQuickAuthFilter();
    return configManager.quickAuthStatus;
  };
  expect(await askWith(500)).toBe('fail');
  page.tell('checkSetQuickAuthFilter');
  await soon(() => expect(configManager.quickAuthStatus).toBe('success'));
  expect([await askWith(200, '<html>'), await askWith(200, { errCode: 500 })]).toEqual(['fail', 'fail']);
  expect(await askWith(404)).toBe('notFound');
  page.tell('checkSetQuickAuthFilter');
  await linkManager.setQuickAuthFilter();
  expect(await platform.control.calls(INFO)).toHaveLength(earlier + 6);
});

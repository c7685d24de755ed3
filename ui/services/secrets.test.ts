import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startPlatformForPage } from '../../testing/pagePlatform';
import type { Platform } from '../../testing/platform';
import { AouthorizationManager as session } from './session';

let platform: Platform;
beforeAll(async () => void (platform = await startPlatformForPage()));
afterAll(() => platform.close());

test('no log line and no report holds a password, a code, a token or the credential, whatever fails', async () => {
  const lines: string[] = [];
  for (const level of ['log', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation((...values) => void lines.push(values.join(' ')));
  const { control, settings, accounts } = platform;
  const [{ login, password, phone }] = accounts;
  const secrets = [password, settings.pages.passportCredential, 'Wrong&pass1'];
  const keepTokens = () => {
    const { access_token = '', refresh_token = '' } = session.token ?? {};
    secrets.push(access_token.replace('Bearer ', ''), refresh_token);
  };

  await session.requestToken(login, 'Wrong&pass1', 'password');
  await session.requestToken(login, password, 'password');
  keepTokens();
  session.setSignedInData(await session.getProfile());
  await session.refresh();
  keepTokens();
  await session.retrieveSmsCode(phone);
  const code = (await control.smsCode(phone)) ?? '';
  secrets.push(code);
  await session.resetPwd(code, 'Wrong&pass1x');

  // A server that answers with what it was sent, and one that can't be reached.
  for (const endpoint of ['POST /oauth2.0/token', 'GET /oauth2.0/profile', 'POST /api/mdm/v3.0/mdm/check_state'])
    await control.misbehave(endpoint, {
      status: 500,
      body: { message: `Bearer ${secrets[3]}`, refresh_token: secrets[4] },
    });
  await session.requestToken(login, password, 'password');
  await session.autoLoginGetProfile();
  await control.behave();
  await session.requestToken(login, 'Wrong&pass1x', 'password');
  keepTokens();
  await control.misbehave('POST /oauth2.0/token', {
    status: 500,
    body: { access_token: secrets.at(-2), refresh_token: secrets.at(-1) },
  });
  await session.refresh();
  await session.deviceCheck();
  session.keepBinding({ u: 'http://127.0.0.1:1' });
  await session.resetPwd('Wrong&pass1x', 'Wrong&pass1', true);
  await session.signOut();

  await expect.poll(async () => (await control.calls('POST /tessalyexception')).length).toBeGreaterThan(1);
  const reports = [...(await control.calls('POST /tessalyexception')), ...(await control.calls('POST /clientpv'))];
  const written = [...lines, ...reports.map(({ body }) => JSON.stringify(body))].join('\n');
  expect(written).toContain('no token');
  const isSecret = (text: string) =>
    text.length > 5 && (written.includes(text) || written.includes(encodeURIComponent(text)));
  expect(secrets.filter(isSecret)).toEqual([]);
});

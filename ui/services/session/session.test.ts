import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory';
import { startPlatformForPage } from '../../../testing/pagePlatform';
import type { Platform } from '../../../testing/platform';
import { AouthorizationManager as session } from '.';

let platform: Platform;
beforeAll(async () => {
  platform = await startPlatformForPage();
});
afterAll(() => platform.close());
beforeEach(() => platform.control.behave());

const sent = (name: string) => memoryPage.sent.filter(message => message.name === name).map(({ data }) => data);

test('a person signs in with a password and hands the session to the back end', async () => {
  const [{ login, password, id, enterprises }] = platform.accounts;
  const token = await session.requestToken(login, password, 'password');
  session.setMachineId('machine 1');
  session.setSignedInData(await session.getProfile());
  expect(await session.deviceManagement()).toEqual({ state: 1 });
  await session.signedIn();
  expect(sent('signed-in')).toEqual([
    expect.objectContaining({
      access_token: (token as { access_token: string }).access_token,
      userProfile: expect.objectContaining({ id: Number(id) }),
      currentEnterprise: Number(enterprises[0].id),
      route: expect.objectContaining({
        tilo: expect.anything(),
        passport: { base_url: platform.addresses[`tenantPassport/${enterprises[0].id}`] },
      }),
    }),
  ]);
});

/*
 * Follows the ways of a client through the app pages and the assistant's cards, over HTTP against
 * a running platform. Both tests share one platform and one signed-in session, which exist only
 * after the setup, and `ask` takes its headers from that session. The first test goes from the app
 * center to the pages and through three ways of learning who is there; the second sends a card's
 * command and reads the outcome through the platform's control.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { SignInPayload } from '../../shared/records';
import { signIn } from '../signIn';
import { type Platform, startPlatform } from '.';

let platform: Platform;
let session: SignInPayload;
// The order is fixed: signing in needs the running platform, and `ask` needs the session.
beforeAll(async () => {
  platform = await startPlatform();
  session = await signIn(platform);
});
afterAll(() => platform.close());

/** Asks as the client does; browsers find the pages' host names, Node doesn't. */
const ask = (url: string, { headers, ...init }: RequestInit = {}) =>
  fetch(url.replace(/\w+\.localhost/, '127.0.0.1'), {
    redirect: 'manual',
    ...init,
    headers: {
      authorization: session.access_token,
      'X-Bexa-Current-Enterprise': String(session.currentEnterprise),
      'accept-language': 'en',
      ...headers,
    },
  });

test('apps lead to pages of every behaviour, which learn by ticket or portal who is there', async () => {
  const tilo = session.route.tilo?.base_url;
  const center = await ask(`${tilo}/api/mam/v3.1/quon_app/appCenterList?version=v3`, { method: 'POST' });
  const { categories } = (await center.json()) as {
    categories: { appList: { id: string; app_name: string; uri: string; is_sso: number }[] }[];
  };
  // Tasks occurs twice in this flat list, as it is in two categories; the searches below take the
  // first match.
  const apps = categories.flatMap(({ appList }) => appList);
  const open = (name: string) => ask(apps.find(({ app_name }) => app_name === name)?.uri ?? '');
  expect(await (await open('Bridge')).text()).toContain('get-token');
  expect((await open('No frames')).headers.get('x-frame-options')).toBe('DENY');
  expect((await open('Server error')).status).toBe(500);
  await expect(open('Broken')).rejects.toThrow();

  // The passport sends a page that asks for it a code, by which it learns the name.
  const asked = new URL((await open('Passport')).headers.get('location') ?? '');
  // Only the path changes. The query that the page put into its redirect stays, and so the
  // passport knows which page asks. The redirect is visible because `ask` doesn't follow any.
  asked.pathname = '/oauth2.0/quick_authz_code';
  const { redirect_uri } = (await (await ask(String(asked))).json()) as { redirect_uri: string };
  const { name } = platform.accounts[0];
  expect(await (await ask(redirect_uri)).text()).toContain(name);
  // The flag is 0 or 1, so this takes the first app that wants single sign-on.
  const sso = apps.find(({ is_sso }) => is_sso)?.id;
  const { uri } = (await (await ask(`${tilo}/api/mam/v3.0/vexo_sso/app_uri?id=${sso}`)).json()) as { uri: string };
  expect(await (await ask(uri)).text()).toContain(name);

  // The portal identifies people by its own form and cookie: the same address shows the form
  // before signing in and the name afterwards.
  const portal = `${platform.addresses.apps}/apps/portal`;
  expect(await (await ask(portal)).text()).toContain('<form');
  const { login: username, password } = platform.accounts[0];
  const body = new URLSearchParams({ username, password });
  const entered = await ask(`${platform.addresses.apps}/portal/enter`, { method: 'POST', body });
  // Node's fetch keeps no cookies, so the test carries this one itself. Only the part before the
  // first semicolon goes back to the server; the rest are attributes.
  const cookie = entered.headers.get('set-cookie')?.split(';')[0] ?? '';
  expect(await (await ask(portal, { headers: { cookie } })).text()).toContain(name);
});

test('the assistant replaces a task that was completed by its finished card', async () => {
  const { control, accounts } = platform;
  const known = await control.conversations(accounts[0].login);
  const assistant = await control.conversations('assistant');
  // The chat with the assistant is the conversation that both lists contain.
  const chat = known.find(({ id }) => assistant.some(one => one.id === id));
  // Messages come oldest first; the test relies on the second one being the task that can still be
  // completed.
  const [, editable] = await control.messages(chat?.id ?? '');
  // The dates go out as milliseconds and come back as days. Months count from zero in Date.UTC, so
  // (2027, 0, 8) has to return as 2027-01-08.
  const parameters = {
    ...{ messageId: editable.id, channelId: chat?.id, type: 'supervise', taskName: '清单', taskContent: '' },
    ...{ responsiblePerson: [], startDate: Date.UTC(2027, 0, 4), endDate: Date.UTC(2027, 0, 8) },
  };
  const command = { action: 'client.chat.message.card.action', from: accounts[0].id, to: [editable.from?.user] };
  const reply = await ask(`${session.route.chat?.base_url}/rest/v1/client/command`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ ...command, parameters, enterprise: '12' }),
  });
  // This status has no body, so the result has to be read from the conversation.
  expect(reply.status).toBe(204);
  const [finished] = await control.messages(chat?.id ?? '', 1);
  // A card travels as a JSON string inside the content, hence the second parsing. Fields that
  // aren't listed here may differ.
  expect(JSON.parse((finished.content as { detail: string }).detail)).toMatchObject({
    taskName: '清单',
    endDate: '2027-01-08',
  });
});

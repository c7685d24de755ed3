import type { Page } from 'playwright-core';
import { encryptRSA } from '../backend/shell/passwords';
import {
  type PageSettings,
  userProfile as profileKind,
  type Route,
  read,
  routeKeys,
  type SignInPayload,
} from '../shared/records';
import type { Account, PlatformFacts } from './platform';

export interface SignInOptions {
  /** The index of the account in the platform's list. */
  account?: number;
  /** The id of the enterprise; the account's first one if missing. */
  enterprise?: string;
}

async function ask(url: string, init?: RequestInit) {
  const reply = await fetch(url, init);
  if (!reply.ok) throw new Error(`${url}: ${reply.status} ${await reply.text()}`);
  return reply.json();
}

const encrypted = (password: string, { passwordKey }: PageSettings) =>
  `E0:${encryptRSA({ text: `${password}:${Date.now()}`, key: passwordKey })}`;

/** Signs in without the pages. Answers what a page hands to the back end after a sign-in. */
export async function signIn(
  { accounts, settings }: Pick<PlatformFacts, 'accounts' | 'settings'>,
  { account = 0, enterprise }: SignInOptions = {},
): Promise<SignInPayload> {
  const { login, password } = accounts[account];
  const { passportUrl, passportCredential } = settings.pages;
  const token = await ask(`${passportUrl}/oauth2.0/token`, {
    method: 'POST',
    headers: { authorization: `Basic ${passportCredential}` },
    body: new URLSearchParams({
      grant_type: 'password',
      username: login,
      password: encrypted(password, settings.pages),
    }),
  });
  const access_token = `Bearer ${token.access_token}`;
  const said = await ask(`${passportUrl}/oauth2.0/profile`, { headers: { authorization: access_token } });
  const userProfile = read(profileKind, said);
  const entered = userProfile.enterprises?.find(({ id }) => !enterprise || String(id) === enterprise);
  if (!entered) throw new Error(`${login} is not in enterprise ${enterprise}`);
  const clusters = entered.clusters ?? [];
  const passport = clusters.find(({ service_name }) => service_name === 'com.norvale.passport');
  const route: Route = { passport: { base_url: passport?.base_url ?? passportUrl } };
  for (const cluster of clusters) {
    const key = routeKeys[cluster.service_name];
    if (key) Object.assign(route, { [key]: cluster });
  }
  return {
    userProfile,
    access_token,
    refresh_token: token.refresh_token,
    tokenCreationDate: Date.now(),
    tokenExpiresIn: token.expires_in,
    did: [54321, userProfile.id, Date.now()].map(part => part.toString(36)).join('-'),
    currentEnterprise: entered.id,
    route,
  };
}

/** Hands a session to the program through its main window's page, and stores there what a sign-in stores. */
export async function signInPage(page: Page, payload: SignInPayload) {
  const { userProfile, currentEnterprise, did, route } = payload;
  const name = userProfile.enterprises?.find(({ id }) => id === currentEnterprise)?.name ?? '';
  const stored = {
    did,
    userid: String(userProfile.id),
    usernamezh: `${userProfile.first_name}${userProfile.last_name}`,
    currentEnterprise: String(currentEnterprise),
    currentEnterpriseName: name,
    [`config_${userProfile.id}_${currentEnterprise}`]: JSON.stringify({ passport20BaseUrl: route.passport.base_url }),
  };
  await page.locator('.app-box').waitFor(); // before, it doesn't listen for the answer
  const refusal = await page.evaluate(
    ([payload, stored]) => {
      const { localStorage, tessaly } = globalThis as unknown as {
        localStorage: { setItem(key: string, value: string): void };
        tessaly: { call(name: string, data: unknown): Promise<{ error: string } | undefined> };
      };
      for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
      return tessaly.call('signedIn', payload);
    },
    [payload, stored] as const,
  );
  if (refusal) throw new Error(`the back end refused the session: ${refusal.error}`);
}

/** Signs in by typing into the pages, on a program in which nobody has signed in before. */
export async function signInByHand(page: Page, { login, password, name, enterprises }: Account, enterprise = 0) {
  await page.getByLabel('请输入用户名或邮箱').fill(login);
  await page.getByLabel('请输入密码').fill(password);
  await page.getByLabel('记住密码').check();
  await page.getByLabel('请输入密码').press('Enter');
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).press('Enter');
  await page.getByRole('button', { name: enterprises[enterprise].name }).click();
  await page.getByRole('button', { name, exact: true }).waitFor();
}

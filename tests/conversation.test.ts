import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { PageDesktop } from '../desktop/page';
import { messages, say } from '../testing/mainWindow';
import { type Platform, startPlatform } from '../testing/platform';
import { startProgram } from '../testing/program';
import { signIn, signInPage } from '../testing/signIn';

declare const tessaly: PageDesktop;
type Program = Awaited<ReturnType<typeof startProgram>>;

let platform: Platform;
let programs: Program[];
let ada: Page;
let bo: Page;
let group: string;

/** Signs in and opens the test's conversation, which is new and so at the top. */
async function enter(program: Program, account: number) {
  const page = await program.page('main');
  await signInPage(page, await signIn(platform, { account }));
  await page.locator(`#channel-${group}`).click();
  return page;
}

beforeAll(async () => {
  platform = await startPlatform({ people: 10 });
  await platform.control.turnColleagues(false);
  const [{ id }, { id: other }] = platform.accounts;
  group = await platform.control.createGroup(id, [other], 'Tour');
  await platform.control.write(id, group, 'begin');
  programs = await Promise.all([0, 1].map(() => startProgram({ settings: platform.settings })));
  [ada, bo] = await Promise.all(programs.map(enter));
});
afterAll(async () => {
  for (const program of programs) await program.stop();
  await platform.close();
});

const arrived = async () => (await platform.control.messages(group)).map(({ content }) => content.text);

test('two people write to each other, see what was read, and one takes a word back', async () => {
  await say(ada, 'Shall we go on Friday?');
  await messages(bo, 'Shall we go on Friday?').waitFor();
  await messages(ada, 'Shall we go on Friday?').getByText('全部已读').waitFor();

  await bo.getByRole('textbox', { name: '在此输入消息' }).click();
  await bo.keyboard.type(`@${platform.accounts[0].name}`);
  await bo.keyboard.press('Enter');
  await bo.keyboard.type('gladly');
  await bo.keyboard.press('Enter');
  await messages(ada, 'gladly').getByText(`@${platform.accounts[0].name}`).waitFor();

  await messages(ada, 'Shall we go on Friday?').locator('.message-text').click({ button: 'right' });
  await ada.getByRole('menuitem', { name: '撤回' }).click();
  await ada.getByText('你撤回了一条消息').waitFor();
  await bo.getByText(`"${platform.accounts[0].name}"撤回了一条消息`).waitFor();
});

test('a press on a conversation opens it, though another one comes to the top before the button is released', async () => {
  const [{ id }, { id: other }] = platform.accounts;
  const [busy, still] = [
    await platform.control.createGroup(other, [id], 'Busy'),
    await platform.control.createGroup(other, [id], 'Still'),
  ];
  const row = ada.locator(`#channel-${still}`);
  await row.hover();
  await new Promise(resolve => setTimeout(resolve, 1000)); // the pointer rests, so the order is no longer held
  await ada.mouse.down();
  await platform.control.write(other, busy, 'now at the top');
  await ada.locator(`#channel-${busy}`).getByText('now at the top').waitFor();
  await ada.mouse.up();
  await expect.poll(() => row.getAttribute('aria-current')).toBe('true');
  await ada.locator(`#channel-${group}`).click();
});

test('each message arrives once and in order, though the link is cut and the program killed', async () => {
  const { login } = platform.accounts[0];
  await say(ada, 'one');
  await platform.control.cutLink(login);
  await say(ada, 'two');
  await say(ada, 'two');
  await expect.poll(async () => (await arrived()).slice(-3)).toEqual(['one', 'two', 'two']);

  await platform.control.refuseLink(login, 60_000);
  for (const text of ['three', 'four', 'five']) await say(ada, text);
  // Messages are shown at once and stored a moment later.
  const kept = () => ada.evaluate(() => tessaly.call('dbQuery', { method: 'findMsgsOnTheirWay' }));
  await expect.poll(async () => JSON.stringify(await kept())).toContain('five');
  programs[0].child.kill('SIGKILL');
  await programs[0].ended;
  await platform.control.refuseLink(login, 0);
  programs[0].start();
  await expect.poll(() => ada.context().browser()?.isConnected()).toBe(false); // the killed program's window is gone
  ada = await enter(programs[0], 0);
  await expect.poll(async () => (await arrived()).slice(-6)).toEqual(['one', 'two', 'two', 'three', 'four', 'five']);
  await expect.poll(() => messages(ada, 'five').count()).toBe(1);
});

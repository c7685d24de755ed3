/*
 * Two programs run against one practice platform, the first signed in with account 0 and the
 * second with account 1, and one long test takes a group from its making to its end. Most steps
 * are done in one window and awaited in the other, which proves that the change was delivered and
 * not just drawn locally. The steps build on each other: the group's name, its number of members
 * and its owner carry over, so a step can't be moved or dropped alone.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { press } from '../testing/mainWindow';
import { type Platform, startPlatform } from '../testing/platform';
import { startProgram } from '../testing/program';
import { signIn, signInPage } from '../testing/signIn';

let platform: Platform;
let programs: Awaited<ReturnType<typeof startProgram>>[];
let pages: Page[];
beforeAll(async () => {
  platform = await startPlatform({ people: 12 });
  const start = async (account: number) => {
    const program = await startProgram({ settings: platform.settings });
    await signInPage(await program.page('main'), await signIn(platform, { account }));
    return program;
  };
  // Promise.all keeps the order of its input, so the first program and page belong to account 0
  // even if the second start is ready sooner.
  programs = await Promise.all([start(0), start(1)]);
  pages = await Promise.all(programs.map(program => program.page('main')));
});
afterAll(async () => {
  await Promise.all(programs.map(program => program.stop()));
  await platform.close();
});

test('a group lives from its making to its end, and each change shows on the other side', async () => {
  const [wei, qiming] = pages as [Page, Page];
  const [{ name: own }, { name: other }, { name: third }, { name: fourth }] = platform.accounts;
  // Nobody has named the group yet, so it is looked for under its members' names, the maker's
  // first.
  const begun = `${own}、${other}、${third}`;
  const choose = async (...names: string[]) => {
    for (const name of names) await wei.getByRole('checkbox', { name }).click();
    await wei.keyboard.press('Control+Enter');
  };
  const see = (page: Page, text: string) => page.getByText(text).first().waitFor();

  await press(wei, '发起聊天');
  await choose(other, third);
  await qiming.getByRole('button', { name: begun }).click();
  for (const page of pages) {
    await see(page, '(3)');
    await page.locator('.chat-top-more').click();
  }

  await press(wei, begun);
  // The old name is selected first, or the typed one would be mixed into it.
  await wei.keyboard.press('Control+A');
  await wei.keyboard.type('Tour');
  await wei.keyboard.press('Enter');
  await qiming.getByRole('heading', { name: 'Tour' }).waitFor();

  await press(wei, '添加');
  await choose(fourth);
  // Three members and the added one make 4; the removal below brings the count back to 3.
  await see(qiming, '查看全部群成员(4)');
  await press(wei, '移除');
  await choose(fourth);
  await see(qiming, '查看全部群成员(3)');

  await press(wei, /^群公告/);
  await press(wei, '编辑');
  await wei.keyboard.type('At nine');
  await press(wei, '完成');
  await press(wei, '发布');
  await see(qiming, 'At nine');

  await press(wei, '群管理');
  await wei.getByRole('switch').first().click();
  await qiming.getByText('频道已开启全员禁言').waitFor();
  await press(wei, '管理员');
  await press(wei, '添加管理员');
  await choose(other);
  await press(qiming, '群管理');
  // Qiming can lift the silence that Wei imposed only if his new role has reached him, so this
  // step tests the role as well.
  await qiming.getByRole('switch').first().click();
  await qiming.getByText('频道已开启全员禁言').waitFor({ state: 'detached' });

  await press(wei, '管理员');
  await press(wei, '转让群主');
  await wei.getByRole('checkbox', { name: other }).click();
  await press(wei, '确定');
  await press(wei, '确定');
  // This button shows that Qiming's side knows of the handover. Wei leaves only after that, which
  // makes 3 members 2.
  await qiming.getByRole('button', { name: '转让群主' }).waitFor();
  await press(wei, '退出群聊');
  await wei.locator('button:focus-visible', { hasText: '取消' }).waitFor(); // so one sees what Enter would press
  await press(wei, '确定');
  // The name may stand in several places, so the test waits until none is left.
  await expect.poll(() => wei.getByText('Tour').count()).toBe(0);
  await press(qiming, '群管理');
  await see(qiming, '查看全部群成员(2)');
  await press(qiming, '解散群聊');
  await press(qiming, '确定');
  await expect.poll(() => qiming.getByText('Tour').count()).toBe(0);
});

/*
 * The tests share one program with its platform, and the page and group that are set before the
 * first of them. The first queues fifty files and a text, changes enterprises meanwhile, and
 * compares what the platform received with what was sent. The other cases end the program right
 * after something was typed and stored, start it again and look for both values. They replace the
 * page and the program's child process, so they must run one after the other.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { browserProcesses, pickFile } from '../testing/desktop';
import { messages, say } from '../testing/mainWindow';
import { startWithPlatform } from '../testing/program';
import { signIn, signInPage } from '../testing/signIn';

// People leave an enterprise, or close the program, while something is being sent.

let started: Awaited<ReturnType<typeof startWithPlatform>>;
let page: Page;
let group: string;

const openGroup = () => page.locator(`#channel-${group}`).click();
/**
 * Serves the first start and the later ones: a page from before is gone with its browser, so it is
 * fetched anew before signing in.
 */
async function open() {
  page = await started.program.page('main');
  await signInPage(page, await signIn(started.platform));
  await openGroup();
}

beforeAll(async () => {
  started = await startWithPlatform();
  const { accounts, control } = started.platform;
  await control.turnColleagues(false);
  group = await control.createGroup(accounts[0].id, [accounts[1].id], 'Tour');
  await open();
});
// If the start itself failed, there is nothing to stop, and an error here would only distract from
// the first one.
afterAll(() => started?.stop());

test('fifty files and a text reach their group, though the user goes to another enterprise and back meanwhile', async () => {
  const { platform, program } = started;
  const { control, accounts } = platform;
  // At this rate one file takes about a second, so files are still under way while the enterprises
  // change.
  const BYTES = 100_000;
  // So that they end one after the other, in the order in which they began.
  await control.setStorage({ bytesPerSecond: BYTES });
  const names = Array.from({ length: 50 }, (_, index) => `${index + 1}.dat`);
  for (const name of names) {
    const file = join(program.home, name);
    writeFileSync(file, Buffer.alloc(BYTES));
    await pickFile(page, '.composer input[type=file]:not([accept])', file);
  }
  await control.refuseLink(accounts[0].id, 3000);
  await say(page, 'That is all');
  // Goes away and back twice and ends at place 0, where the group is opened again. Each change
  // must have taken effect before the next click, hence the two waits.
  for (const place of [1, 0, 1, 0]) {
    const { name } = accounts[0].enterprises[place];
    await page.getByRole('button', { name, exact: true }).click();
    await page.getByRole('button', { name, pressed: true }).waitFor();
    await page.locator('.channel-row').first().waitFor();
  }

  const arrived = async () => (await control.messages(group, 100)).map(({ content }) => content.name ?? content.text);
  const all = ['That is all', ...names];
  // Not an exact count: with a message sent twice there could be 52 instead of 51, and the poll
  // would time out without showing which one it was.
  await expect.poll(async () => (await arrived()).length).toBeGreaterThanOrEqual(all.length);
  await sleep(1000); // a message that was sent twice would arrive late
  // Sorting drops the order, which isn't tested here, but keeps duplicates, so a doubled message
  // still fails.
  expect((await arrived()).sort()).toEqual(all.sort());
  await openGroup();
  await messages(page, '50.dat').waitFor();
});

test.each([
  ['the program', false],
  ['the whole desktop session', true],
])('the end of %s takes neither the last words nor the last setting', async (_, isAll) => {
  const { program } = started;
  // Each case has its own words, so the second can't pass with what the first left behind.
  const words = `half a thought${isAll}`;
  await page.getByRole('textbox', { name: '在此输入消息' }).click();
  // Selects what an earlier case left in the box, so that typing replaces it; the search below
  // wants an exact match.
  await page.keyboard.press('Control+a');
  await page.evaluate(words => localStorage.setItem('last', words), words);
  await page.keyboard.type(words);
  if (isAll) await sleep(1500); // the browser writes what pages store once a second
  // Looked up before any signal is sent, because afterwards the process may already be gone.
  const [browser] = browserProcesses(program.home);
  program.child.kill('SIGTERM');
  if (isAll) process.kill(browser as number, 'SIGTERM');
  await expect.poll(() => browserProcesses(program.home)).toEqual([]);

  // Stored in the shared object, so that the next case signals the running process and not the
  // ended one.
  program.child = program.start().child;
  await open();
  await page.getByRole('textbox', { name: '在此输入消息' }).getByText(words, { exact: true }).waitFor();
  expect(await page.evaluate(() => localStorage.getItem('last'))).toBe(words);
});

/*
 * Measures the started program as its user meets it: the stored list after a reload, a start with
 * thousands of messages waiting, the delay of pushed messages, and memory beside a bare browser.
 * Each measure starts a platform process of its own, signs in through the page and waits until the
 * list is there before it goes on. Times are taken either inside the page, up to a painted frame,
 * or from here, up to the moment an element can be found. The baseline is usually the same program
 * with less to do, which leaves the speed of the machine out of the ratio.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { startChromium } from '../desktop/browser/chromium';
import { browserProcesses } from '../testing/desktop';
import { onDisplay } from '../testing/display';
import { type Measure, memoryOf, ratioOf, ratioOfBytes } from '../testing/measure';
import { startProgram } from '../testing/program';
import { startPlatformScript } from '../testing/script';
import { signIn, signInPage } from '../testing/signIn';

const CONVERSATIONS = 10_000;
const WAITING = 5000;
/**
 * `pushedMessages` runs twice as many, as its rounds are short.
 */
const ROUNDS = 3;

/** Reloads a page and answers the time until an element is on the screen. */
async function timeUntil(page: Page, selector: string) {
  // The window refuses a reload from outside of its page.
  await Promise.all([page.waitForEvent('load'), page.evaluate(() => location.reload())]);
  // In the page, performance.now() counts from the start of the navigation. The time of loading is
  // therefore included, although this function begins only after the load event.
  return page.evaluate(
    selector =>
      new Promise<number>(resolve => {
        const look = () =>
          document.querySelector(selector) ? requestAnimationFrame(done) : requestAnimationFrame(look);
        const done = () => resolve(performance.now()); // a second frame begins only when the first is on the screen
        look();
      }),
    selector,
  );
}

/** The time until the list is drawn. It comes from the database, before the server answers. */
export async function storedList(): Promise<Measure[]> {
  const { facts, control, stop } = await startPlatformScript(300);
  await control.addConversations(facts.accounts[0].id, CONVERSATIONS, { messages: 1 });
  const times: number[][] = [];
  // The position is also the number of the account: account 0 has the 10,000 conversations and is
  // timed until a row is there, account 1 until the list itself is.
  for (const [account, selector] of ['.channel-row', '.side-list'].entries()) {
    const program = await startProgram({ settings: facts.settings });
    const page = await program.page('main');
    await signInPage(page, await signIn(facts, { account }));
    await page.locator('.channel-row').first().waitFor({ timeout: 60_000 });
    await page.waitForTimeout(5000); // waits until everything is stored, and nothing else is running
    const taken: number[] = [];
    while (taken.length < ROUNDS) taken.push(await timeUntil(page, selector));
    times.push(taken);
    await program.stop();
  }
  stop();
  // In the order of the loop above.
  const [full, empty] = times;
  return [
    {
      name: `first rows of ${CONVERSATIONS} stored conversations / the window without any`,
      ...ratioOf(full, empty),
      bound: 1.5,
    },
  ];
}

/** The time from sign-in until the newest message is in the list and, after a click, in its conversation. */
export async function waitingMessages(): Promise<Measure[]> {
  const { facts, control, stop } = await startPlatformScript(300);
  const [{ id: me }, { id: other }] = facts.accounts;
  const group = await control.createGroup(other, [me], 'start');
  const program = await startProgram({ settings: facts.settings });
  let { child, ended } = program;
  const times: Record<number, number[]> = { 0: [], [WAITING]: [] };
  // This first sign-in isn't timed. It makes sure that the group is known to the program before
  // the first kill.
  await signInPage(await program.page('main'), await signIn(facts));
  await (await program.page('main')).locator(`#channel-${group}`).waitFor();
  for (let round = 0; round < ROUNDS; round++)
    for (const count of [0, WAITING]) {
      // The program has to be gone before anything is written, or the messages would be pushed to
      // it instead of waiting for its next start.
      child.kill();
      await ended;
      if (count) await control.floodPerson(me, count);
      // A text of its own for each start, such as "newest 1 5000", so that a message of an earlier
      // round can't be taken for it.
      const newest = `newest ${round} ${count}`;
      // Written after the flood, so it is the last to arrive and the one that the row shows.
      await control.write(other, group, newest);
      ({ child, ended } = program.start());
      const page = await program.page('main');
      // Fetched before the clock starts, so only the page's part of signing in is timed.
      const session = await signIn(facts);
      const start = performance.now();
      await signInPage(page, session);
      // The click waits until the text stands in the row, which covers the list; the next line
      // covers the conversation.
      await page.locator(`#channel-${group}`).getByText(newest).click();
      await page.locator('[id^=message-]').getByText(newest).waitFor();
      times[count].push(performance.now() - start);
    }
  child.kill();
  await ended;
  await program.stop();
  stop();
  const ratio = ratioOf(times[WAITING], times[0]);
  return [{ name: `a usable list with ${WAITING} messages waiting / with none`, ...ratio, bound: 1.2 }];
}

/** The time from writing a message until the reader sees it: the slowest of each second. */
export async function pushedMessages(): Promise<Measure[]> {
  const { facts, control, stop } = await startPlatformScript(300);
  const [{ id: me }, { id: other }] = facts.accounts;
  // Ten groups take turns, so at 10 ms per message a row changes about every 100 ms and a frame
  // has time to catch each text.
  const groups = await Promise.all(
    Array.from({ length: 10 }, (_, index) => control.createGroup(other, [me], `${index}`)),
  );
  const program = await startProgram({ settings: facts.settings });
  const page = await program.page('main');
  await signInPage(page, await signIn(facts));
  await page.locator(`#channel-${groups[0]}`).waitFor();
  const slowest: number[] = [];
  for (let round = 0; round < 2 * ROUNDS; round++) {
    // Not awaited yet: the page watches for 1.5 seconds while the 100 messages below go out in a
    // little over one.
    const watching = page.evaluate(async () => {
      const seen = new Set<string>();
      let slowest = 0;
      for (const end = Date.now() + 1500; Date.now() < end; ) {
        await new Promise(requestAnimationFrame);
        // Finds the time of writing in the row: "#1735689600000#" gives 1735689600000, the 13
        // digits of a date in milliseconds.
        for (const [text] of document.querySelector('.channel-list')?.textContent?.matchAll(/(?<=#)\d{13}/g) ?? []) {
          // Up to ten rows may still show a text of the round before, whose age would spoil the
          // result, so the first ten texts only fill the set. `seen.add` answers the set, which is
          // truthy and lets the condition go on.
          if (!seen.has(text) && seen.add(text) && seen.size > 10)
            slowest = Math.max(slowest, Date.now() - Number(text));
        }
      }
      // With 50 texts or fewer the round proves nothing. Its NaN passes through Math.min and makes
      // the whole measure NaN, instead of a good value from too few messages.
      return seen.size > 50 ? slowest : Number.NaN;
    });
    for (let index = 0; index < 100; index++) {
      // Not awaited, so a slow answer doesn't slow the pace of writing.
      void control.write(other, groups[index % groups.length], `#${Date.now()}#`);
      await new Promise(resolve => setTimeout(resolve, 10));
    }
    slowest.push(await watching);
  }
  await program.stop();
  stop();
  return [
    { name: 'ms until a message stands on its row, 100 arriving a second', value: Math.min(...slowest), bound: 60 },
  ];
}

/** After the start's own rubbish has been collected. */
const SETTLED_MS = 30_000;

/** The whole program with somebody signed in, beside its browser with one empty page. */
export async function memory(): Promise<Measure[]> {
  const profile = mkdtempSync(join(tmpdir(), 'tessaly-bare-'));
  const options = { name: 'Bare', schemes: [], scaleFactor: 1, hasDebuggingPort: false, isHeadless: false };
  const empty = await onDisplay(async () => {
    const bare = startChromium({ ...options, profile }, { graphicsCrashed() {}, failed() {} });
    // The same rest as the signed-in program gets below, so both are weighed in the same state.
    await new Promise(resolve => setTimeout(resolve, SETTLED_MS));
    const size = memoryOf(browserProcesses(profile));
    bare.process.kill();
    // The browser must have ended before its profile is deleted.
    await bare.ended;
    return size;
  });
  rmSync(profile, { recursive: true, force: true, maxRetries: 5 });

  const { facts, stop } = await startPlatformScript(300);
  const program = await startProgram({ settings: facts.settings });
  const page = await program.page('main');
  await signInPage(page, await signIn(facts));
  await page.locator('.channel-row').first().waitFor();
  await page.waitForTimeout(SETTLED_MS);
  // Adds the program's own process to those of its browser; the baseline has browser processes
  // only.
  const whole = memoryOf([program.child.pid, ...browserProcesses(program.home)]);
  await program.stop();
  stop();
  return [
    {
      name: 'memory of a signed-in program / its browser with an empty page',
      ...ratioOfBytes(whole, empty),
      bound: 3,
    },
  ];
}

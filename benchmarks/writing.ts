import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { Page } from 'playwright-core';
import type { Measure } from '../testing/measure';
import { startPlatform } from '../testing/platform';
import { startProgram } from '../testing/program';
import { signIn, signInPage } from '../testing/signIn';

const run = promisify(execFile);

const KEYS = 'the quick brown fox jumps over a dog'.replaceAll(' ', '');
const KEY_GAP_MS = 70;
const ROUNDS = 5;

declare const paints: number[];

/** Notes the time from each key until its letter is painted. */
const watchKeys = (page: Page) =>
  page.evaluate(() => {
    const times: number[] = [];
    Object.assign(window, { paints: times });
    addEventListener(
      'keydown',
      ({ timeStamp }) =>
        requestAnimationFrame(() => {
          const { port1, port2 } = new MessageChannel(); // its event comes after the frame is painted
          port1.onmessage = () => times.push(performance.now() - timeStamp);
          port2.postMessage(undefined);
        }),
      true,
    );
  });

/** Types with real keys in several rounds. The best one counts, since other programs can only slow them down. */
async function type(page: Page, env: NodeJS.ProcessEnv) {
  const rounds: { median: number; slow: number }[] = [];
  while (rounds.length < ROUNDS) {
    await page.evaluate(() => void paints.splice(0));
    await run('xdotool', ['type', '--delay', String(KEY_GAP_MS), KEYS], { env });
    await page.waitForTimeout(200);
    const times = (await page.evaluate(() => paints)).sort((a, b) => a - b);
    const at = (share: number) => times[Math.floor(times.length * share)] ?? Number.POSITIVE_INFINITY;
    rounds.push({ median: at(0.5), slow: at(0.95) });
  }
  return {
    median: Math.min(...rounds.map(({ median }) => median)),
    slow: Math.min(...rounds.map(({ slow }) => slow)),
  };
}

export async function writing(): Promise<Measure[]> {
  const platform = await startPlatform({ people: 50 });
  const program = await startProgram({ settings: platform.settings });
  try {
    const page = await program.page('main');
    await signInPage(page, await signIn(platform));
    const [me, friend] = platform.accounts;
    const channel = await platform.control.createGroup(friend.id, [me.id], 'Bench');
    await platform.control.write(friend.id, channel, 'Hello');
    await page.getByTitle('Bench').click();
    const editor = page.getByRole('textbox').last();
    await editor.click();
    await editor.evaluate((element, text) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/plain', text);
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
    }, 'Some words, 以及一些中文。\n'.repeat(250));
    await watchKeys(page);
    const calm = await type(page, program.env);
    let sent = 0;
    const others = setInterval(() => void platform.control.write(friend.id, channel, `Message ${++sent}`), 10);
    const busy = await type(page, program.env);
    clearInterval(others);
    return [
      { name: 'a key in a text of 5,000 characters until it is painted, ms', value: calm.median, bound: 9 },
      { name: 'the same for 95 of 100 keys', value: calm.slow, bound: 25 },
      { name: 'the same while 100 messages a second arrive', value: busy.slow, bound: 25 },
    ];
  } finally {
    await program.stop();
    await platform.close();
  }
}

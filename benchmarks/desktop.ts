/*
 * Times the start of the program, calls from its pages and long answers, and weighs the memory of
 * its windows, setting each result against a plainer baseline from the same run so that the speed
 * of the machine matters less. The start is watched from outside, by polling a pixel of a separate
 * display and then asking the page for its own paint times. Calls and long answers are timed with
 * pages that report back through a `took` message. While the start is measured,
 * `process.env.DISPLAY` points at that separate display, so nothing else that reads this variable
 * should run at the same time.
 */
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { chromium, type Page as DrivenPage } from 'playwright-core';
import { startChromium } from '../desktop/browser/chromium';
import { ask, Connection } from '../desktop/display/connection';
import type { PageDesktop } from '../desktop/page';
import { JsonText } from '../shared/contract';
import type { WindowType } from '../shared/records';
import { browserProcesses, once, startTestDesktop } from '../testing/desktop';
import { startDisplay } from '../testing/display';
import { type Measure, memoryOf, ratioOf, ratioOfBytes } from '../testing/measure';
import { startProgram, waitFor } from '../testing/program';

/**
 * Exists only inside the pages. The callback given to `evaluate` in `measureWindows` runs there,
 * and this line merely gives it a type.
 */
declare const tessaly: PageDesktop;

/**
 * Milliseconds since the epoch with fractions. Adding `timeOrigin` lets times from this process
 * and from a page, which count from different origins, be subtracted from each other.
 */
const now = () => performance.timeOrigin + performance.now();

/**
 * Both colours have three equal bytes, so they compare correctly whichever order the display
 * stores its channels in.
 */
const WHITE = 'ffffff';
const NOTHING = '000000';

/** Waits until the middle of the display has this colour, which is that of the empty display or of a page. */
async function displayTurns(connection: Connection, color: string) {
  const { x, root } = connection;
  for (;;) {
    // Reads a single pixel as plain pixel data. Only its first three bytes are compared, so a
    // fourth one has no influence.
    const { data } = await ask<{ data: Buffer }>(reply => x.GetImage(2, root, 800, 500, 1, 1, 0xffffffff, reply));
    if (data.subarray(0, 3).toString('hex') === color) return now();
    await sleep(1);
  }
}

/** Asks the main window's page when it has painted. Its times are comparable with ours. */
async function readPaints(home: string) {
  // The browser writes this file into its profile, with the port on the first line.
  const port = readFileSync(join(home, 'browser', 'DevToolsActivePort'), 'utf8').split('\n')[0];
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const page = browser
    .contexts()[0]
    .pages()
    .find(candidate => candidate.url().startsWith('http')) as DrivenPage;
  // The paint has usually happened by now, so `buffered` is needed to get entries from before the
  // observer existed. The first entry is taken, not the largest one that may follow.
  const paints = await page.evaluate(async () => {
    // Only the first text or picture counts, which the loading view doesn't have.
    const view = await new Promise<number>(resolve =>
      new PerformanceObserver(list => resolve(list.getEntries()[0].startTime)).observe({
        type: 'largest-contentful-paint',
        buffered: true,
      }),
    );
    const [{ startTime }] = performance.getEntriesByName('first-paint');
    // With a `timeOrigin` of 1000 and a `startTime` of 80 this gives 1080, on the same scale as
    // `now()`.
    return { first: performance.timeOrigin + startTime, view: performance.timeOrigin + view };
  });
  // For a browser that was connected to, this only disconnects. The program keeps running until it
  // is killed in `measureStart`.
  await browser.close();
  return paints;
}

/** The time from the program's start to its main window, compared with an empty window of the same browser. */
export async function measureStart(): Promise<Measure[]> {
  const display = await startDisplay();
  const usual = process.env.DISPLAY;
  // Neither `Connection.open` nor `startChromium` is handed a display, so it has to be in this
  // process's environment before they are called, and before `env` copies it.
  Object.assign(process.env, display.env);
  const connection = (await Connection.open()) as Connection;
  const home = mkdtempSync(join(tmpdir(), 'tessaly-start-'));
  const env = {
    ...process.env,
    TESSALY_HOME: home,
    XDG_DATA_HOME: home,
    XDG_CONFIG_HOME: home,
    TESSALY_DEBUGGING_PORT: '1',
  };
  const times = { bare: [] as number[], first: [] as number[], view: [] as number[] };

  // The first round isn't counted, because it creates the browser's profiles.
  for (let round = 0; round < 9; round++) {
    let start = now();
    const options = { name: 'Bare', schemes: [], scaleFactor: 1, hasDebuggingPort: true, isHeadless: false };
    const bare = startChromium({ ...options, profile: join(home, 'bare') }, { graphicsCrashed() {}, failed() {} });
    const bareMs = (await displayTurns(connection, WHITE)) - start;
    await sleep(500);
    bare.process.kill();
    await bare.ended;
    // The old window must be gone first, or the next wait for white would end at once on its
    // pixel.
    await displayTurns(connection, NOTHING);

    start = now();
    // Runs the built program by a path relative to the working directory, so it has to be built
    // beforehand.
    const program = spawn(process.execPath, ['dist/main.js'], { stdio: 'ignore', env });
    // Listens from the start, because an exit that came before the listener would leave the later
    // wait hanging.
    const ended = new Promise(resolve => program.once('exit', resolve));
    const seenAt = await displayTurns(connection, WHITE);
    await sleep(1500); // waits until the view is complete, since asking earlier would slow it down
    const paints = await readPaints(home);
    program.kill();
    await ended;
    await displayTurns(connection, NOTHING);
    if (!round) continue;
    times.bare.push(bareMs);
    // A paint counts once the page reports it and the display shows it, whichever is later. With a
    // start at 1000, white seen at 1400 and paints at 1350 and 1600, the results are 400 and 600.
    times.first.push(Math.max(seenAt, paints.first) - start);
    times.view.push(Math.max(seenAt, paints.view) - start);
  }
  connection.close();
  await display.stop();
  // Assigning `undefined` to an environment variable would store the text "undefined", hence the
  // empty string.
  process.env.DISPLAY = usual ?? '';
  await waitFor('the end of the browser', () => !browserProcesses(home).length); // it writes files until then
  rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  return [
    { name: 'start to first paint / empty window', ...ratioOf(times.first, times.bare), bound: 2.2 },
    { name: 'start to first view / empty window', ...ratioOf(times.view, times.bare), bound: 2.8 },
  ];
}

/** A page's call with an answer of 1 KB, compared with a plain command to the browser that brings as much. */
export async function measureCalls(): Promise<Measure[]> {
  // Used in the page's script and in the loop below, so that both sides make the same number of
  // round trips.
  const CALLS = 20;
  const { desktop, stop } = await startTestDesktop({
    'index.html': `<script>
      tessaly.on('go', async () => {
        const start = performance.now();
        for (let count = 0; count < ${CALLS}; count++) await tessaly.call('text');
        tessaly.tell('took', performance.now() - start);
      });
    </script>`,
  });
  const text = 'x'.repeat(1000);
  // Replaced in each round by that round's `resolve`. The handler below looks the variable up at
  // every message, so it reaches the current one.
  let took = (_ms: number) => {};
  desktop.answer({
    tells: { took: (ms: number) => took(ms) },
    calls: { text: () => text },
    callsNow: {},
    events: {},
  } as never);
  const window = desktop.openWindow({ path: '/index.html' });
  await once(window, 'ready-to-show');
  const times = { bare: [] as number[], calls: [] as number[] };
  for (let round = 0; round < 200; round++) {
    const start = now();
    for (let count = 0; count < CALLS; count++)
      await desktop.windows[0].page?.session.send('Runtime.evaluate', { expression: `'x'.repeat(1000)` });
    // This is timed here and the calls in the page, which is fine since only durations are
    // compared.
    times.bare.push(now() - start);
    times.calls.push(
      await new Promise(resolve => {
        // Set before the page is told to go, so that its answer finds the right round.
        took = resolve;
        (window.tell as (name: string) => void)('go');
      }),
    );
  }
  await stop();
  return [{ name: '20 calls of a page / bare evaluations', ...ratioOf(times.calls, times.bare), bound: 2 }];
}

/** An answer of 9 MB from the database, compared with a plain request of the page for the same bytes. */
export async function measureLongAnswers(): Promise<Measure[]> {
  const row = { id: 'm1', text: '明天上午十点在三楼"会议室"讨论预算\n', creationDate: 1_735_689_600_000 };
  // A row takes a little over 100 bytes in UTF-8, as Chinese characters need three each, so 90,000
  // rows come to about 9.45 MB.
  const rows = Buffer.from(JSON.stringify(Array.from({ length: 9_000_000 / 100 }, () => row)));
  const server = createServer((_, response) => {
    // The page comes from another origin, and its `fetch` could not read the answer without this.
    response.setHeader('access-control-allow-origin', '*');
    response.end(rows);
  });
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  // The system picks the port, so it is known only once the server listens.
  const { port } = server.address() as AddressInfo;
  const { desktop, stop } = await startTestDesktop({
    'index.html': `<script>
      const timeOf = async run => {
        const start = performance.now();
        await run();
        return performance.now() - start;
      };
      tessaly.on('go', async () => {
        const bare = await timeOf(async () => (await fetch('http://127.0.0.1:${port}')).json());
        tessaly.tell('took', [bare, await timeOf(() => tessaly.call('rows'))]);
      });
    </script>`,
  });
  let took = (_times: number[]) => {};
  desktop.answer({
    tells: { took: (times: number[]) => took(times) },
    calls: { rows: () => new JsonText(rows) },
    callsNow: {},
    events: {},
  } as never);
  const window = desktop.openWindow({ path: '/index.html' });
  await once(window, 'ready-to-show');
  // Each entry is a pair from one round, the bare request first and the call second.
  const rounds: number[][] = [];
  for (let round = 0; round < 10; round++)
    rounds.push(
      await new Promise(resolve => {
        took = resolve;
        (window.tell as (name: string) => void)('go');
      }),
    );
  await stop();
  server.close();
  return [
    {
      name: 'call that brings 9 MB / bare request',
      ...ratioOf(
        rounds.map(([, call]) => call),
        rounds.map(([bare]) => bare),
      ),
      bound: 1.2,
    },
  ];
}

/** The memory of browser and back end with six windows, compared with one window. */
export async function measureWindows(): Promise<Measure[]> {
  const program = await startProgram();
  const main = await program.page('main');
  const settle = () => sleep(3000);
  await settle();
  const one = memoryOf([program.child.pid, ...browserProcesses(program.home)]);
  const types: WindowType[] = ['image', 'chatHistory', 'complexMessageWindow', 'linkView', 'appSettings'];
  for (const type of types) {
    // The callback is sent to the page as text and can't see `type` from here, so the request
    // travels as an argument.
    await main.evaluate(request => tessaly.call('openWindow', request), {
      type,
      props: { windowWidth: 800, windowHeight: 600 },
      only: false,
    });
    await program.page(type);
  }
  await settle();
  // The processes are listed anew, since further windows can bring further ones.
  const six = memoryOf([program.child.pid, ...browserProcesses(program.home)]);
  await program.stop();
  return [{ name: 'memory of six windows / one', ...ratioOfBytes(six, one), bound: 2.4 }];
}

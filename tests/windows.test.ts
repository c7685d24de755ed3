/*
 * One program runs in real windows, and the tests watch it from outside: `xdotool` finds windows
 * and moves the mouse, an X connection reads pixels, and `/proc` tells which processes live. The
 * pages are asked for their sizes, properties and events. Most of the tests share this program, so
 * their order matters: one of them kills its back end for good. Those after it start processes of
 * their own and use just its home folder and its surroundings, such as the display.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { ask, Connection } from '../desktop/display/connection';
import type { PageDesktop } from '../desktop/page';
import type { WindowType } from '../shared/records';
import { copyBuilt } from '../testing/installed';
import { startProgram, waitFor } from '../testing/program';

declare const tessaly: PageDesktop;

// Another window manager than in the other tests, because they behave differently. This one also composes the screen by
// itself.
const manager = ['xfwm4', '--compositor=on', '--vblank=off'];
let program: Awaited<ReturnType<typeof startProgram>>;
beforeAll(async () => {
  program = await startProgram({ manager });
});
afterAll(() => program.stop());

/**
 * Linux lists a process's children here, separated by spaces, and the first is taken for the
 * browser. Without children the answer is 0. The parent must still be alive, or the file can't be
 * read.
 */
const browserOf = (pid?: number) =>
  readFileSync(`/proc/${pid}/task/${pid}/children`, 'utf8').trim().split(' ').map(Number)[0];
/**
 * `xdotool search` ends with status 0 only if a window matches.
 */
const isOnDisplay = (...search: string[]) =>
  spawnSync('xdotool', ['search', ...search], { env: program.env }).status === 0;
/**
 * Whether the display shows the window. The page can't tell, because it always counts as visible while a test controls
 * it.
 */
async function isShown(type: WindowType) {
  const page = await program.page(type);
  // Repeated, because some pages set their own title when they have loaded.
  await waitFor('the title', async () => {
    // The window gets its type as title, so that it can be found by a name known beforehand.
    await page.evaluate(title => void (document.title = title), type);
    // This search also finds hidden windows, so the wait ends for them too. Only the one below
    // asks for visibility.
    return isOnDisplay('--name', `^${type}$`);
  });
  return isOnDisplay('--onlyvisible', '--name', `^${type}$`);
}
/**
 * Turned into text, this reads like `10,20,1240,800`, and the tests compare it in that form.
 */
const place = (page: Page) => page.evaluate(() => [screenX, screenY, innerWidth, innerHeight]);
const open = async (type: WindowType, props: Record<string, unknown>) => {
  const main = await program.page('main');
  // The request goes through the main window's page, so that window must exist.
  await main.evaluate(request => tessaly.call('openWindow', request), { type, props, only: true });
  return program.page(type);
};

test('people fill the screen with the main window, drag it away again, and choose a part of the screen', async () => {
  // The connection below is opened from the test's own process, which has to look at the program's
  // display and not at the user's.
  vi.stubEnv('DISPLAY', program.env.DISPLAY);
  // The command is split at spaces, so no argument may contain one.
  const xdotool = (command: string) => String(spawnSync('xdotool', command.split(' '), { env: program.env }).stdout);
  const eye = (await Connection.open()) as Connection;
  /** The blue part of a pixel's colour on the screen. */
  const blueAt = async (x: number, y: number) => {
    // Asks the root window for a single pixel, so the answer is what the screen shows there,
    // whichever window it belongs to.
    const { data } = await ask<{ data: Buffer }>(reply => eye.x.GetImage(2, eye.root, x, y, 1, 1, 0xffffffff, reply));
    return data[0];
  };
  const main = await program.page('main');
  await waitFor('the window', () => isShown('main'));
  // Only the end is compared, because the position doesn't matter. The comma at the front keeps a
  // width such as 11600 from passing as 1600.
  const hasSize = async (size: string) => `${await place(main)}`.endsWith(size);

  await main.locator('.window-control-maximize').click();
  await waitFor('a full screen', () => hasSize(',1600,1000'));
  // The whole drag is repeated until the page reports its former size. It starts near the upper
  // edge and goes down in steps with pauses, so that the window manager can follow it.
  await waitFor('its own size', () => {
    xdotool('mousemove 800 15 sleep 0.2 mousedown 1 sleep 0.1 mousemove 800 100 sleep 0.1 mousemove 800 200 mouseup 1');
    return hasSize(',1240,800');
  });

  // This point is the middle of the part chosen later, which reaches from 600, 400 to 800, 600.
  // The still darkens it, and the choice must bring back exactly this value.
  const before = await blueAt(700, 500);
  // Remembered so that the test can check who has the keyboard after the capture.
  const keyboard = xdotool('getwindowfocus');
  await main.evaluate(() => tessaly.tell('captureScreen'));
  await waitFor('the still', async () => (await blueAt(700, 500)) < before);
  const capture = await program.page('screenCapture');
  await capture.locator('canvas').waitFor();
  await waitFor('the chosen part', async () => {
    // Repeated as a whole, because the capture window may not react to the mouse at the first try.
    xdotool('mousemove 600 400 mousedown 1 mousemove 700 500 mousemove 800 600 mouseup 1');
    return (await blueAt(700, 500)) === before;
  });
  xdotool('key Escape');
  await waitFor('the keyboard', () => xdotool('getwindowfocus') === keyboard);
  eye.close();
});

test('the closed main window comes back from the tray, and from a second start that hands its link over', async () => {
  await waitFor('the window', () => isShown('main'));
  const main = await program.page('main');
  await main.evaluate(() => {
    // Leaves the link in a global of the page, where the end of the test reads it. That works only
    // if closing hides the window and keeps its page.
    tessaly.on('openLink', ({ url }) => Object.assign(globalThis, { url }));
  });
  const close = async () => {
    await main.evaluate(() => tessaly.tell('close'));
    await waitFor('the window to go', async () => !(await isShown('main')));
  };
  await close();
  await program.panel.choose(1);
  await waitFor('the window to come back', () => isShown('main'));

  await close();
  const later = program.start(['--', 'quoncloud://open?params=1']);
  // The second process ends by itself with 0, because the first one takes over its link.
  expect(await later.ended).toBe(0);
  await waitFor('the window to come back', () => isShown('main'));
  expect(await main.evaluate('url')).toBe('quoncloud://open?params=1');
});

test('when the browser is killed, the same windows come back', async () => {
  const history = await open('chatHistory', { id: 'c1' });
  await open('linkView', { url: 'http://app.test' });
  const before = await place(history);
  // One window is hidden before the crash, to see that hidden windows come back hidden and open
  // ones open.
  await program.page('linkView').then(page => page.evaluate(() => tessaly.tell('hideWindow')));
  await waitFor('the window to go', async () => !(await isShown('linkView')));

  // Fetched before the kill, because this very connection tells when the old browser is gone.
  const browser = await program.connect();
  // SIGKILL can't be caught, so the browser has no chance to save anything or say goodbye.
  process.kill(browserOf(program.child.pid), 'SIGKILL');
  await waitFor('the end of the browser', () => !browser.isConnected());
  const again = await program.page('chatHistory');
  expect(await again.evaluate(() => tessaly.call('props'))).toMatchObject({ props: { id: 'c1' } });
  await waitFor('its place', async () => `${await place(again)}` === `${before}`);
  await waitFor('the window', () => isShown('chatHistory'));
  expect(await isShown('linkView')).toBe(false);
});

test('when the back end is killed, nothing is left running', async () => {
  // Must be read before the kill, since the list of children vanishes with the parent.
  const browser = browserOf(program.child.pid);
  // The back end can't clean up after this signal, so the browser has to end without its help.
  program.child.kill('SIGKILL');
  await waitFor('the end of the browser', () => !existsSync(`/proc/${browser}`));
});

test('without a display and Chinese fonts the program runs all the same, and says what is missing', async () => {
  const folder = mkdtempSync(join(program.home, 'fontless-'));
  // This empty script comes first in the PATH and hides the real `fc-list`. It prints nothing, as
  // if no font were installed.
  writeFileSync(join(folder, 'fc-list'), '#!/bin/sh\n', { mode: 0o755 });
  const unseen = await startProgram({
    env: { DISPLAY: '', PATH: `${folder}:${program.env.PATH}` },
    args: ['--', 'quoncloud://open?params=2'],
  });
  const picture = join(unseen.home, 'main-window.png');
  // Without a display, the program leaves a picture of its main window in its home instead.
  await waitFor('the picture', () => existsSync(picture));
  // The program was started by a link, which is handled after sign-in.
  const main = await unseen.page('main');
  const url = main.evaluate(() => new Promise(resolve => tessaly.on('openLink', event => resolve(event.url))));
  expect(await url).toBe('quoncloud://open?params=2');
  const log = join(unseen.home, 'tessaly.log');
  await waitFor('the word about fonts', () => readFileSync(log, 'utf8').includes('no Chinese font'));
  await unseen.stop();
  // The error text is complete only when the process has ended, so it is read after `stop`.
  expect(await unseen.errors).toContain(picture);
});

test('whoever can’t start the program sees why', async () => {
  /** A program that is started in place of the browser and does this. */
  const browser = (name: string, work: string) => {
    const file = join(program.home, name);
    writeFileSync(file, `#!/bin/sh\n${work}\n`, { mode: 0o755 });
    return { TESSALY_HOME: join(program.home, `${name} home`), TESSALY_CHROMIUM: file };
  };
  /** Has the program run this code first. */
  const first = (code: string) => ({ NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(code)}` });
  // Timers run twenty times as fast, so a wait of 60 seconds takes 3. The case below needs it, as
  // its browser just sleeps and never answers.
  const hurry = 'const wait = setTimeout; globalThis.setTimeout = (run, ms) => wait(run, ms / 20);';
  const elsewhere = mkdtempSync(join(program.home, 'shared-'));
  // Holds the lock for as long as `cat` waits for input, as another running program would. Ending
  // its input at the bottom lets go of it.
  const other = spawn('flock', [join(elsewhere, 'start.lock'), 'cat']);
  const cases: [env: Record<string, string>, reason: string][] = [
    [{ TESSALY_HOME: '/sys/tessaly' }, 'Nothing can be written to /sys/tessaly'],
    [browser('ending', 'echo "[1:2:FATAL:zygote.cc(1)] No usable sandbox!" >&2; exit 1'), 'No usable sandbox!'],
    [{ ...browser('forbidden', 'exec sleep 60'), ...first(hurry) }, 'company policy for Chromium'],
    [first("Object.defineProperty(process, 'version', { value: 'v20.20.2' })"), 'only in its own Node'],
    [{ TESSALY_HOME: elsewhere }, 'probably on another computer'],
  ];
  const told = cases.map(async ([env]) => {
    const child = spawn(process.execPath, ['dist/main.js'], {
      env: { ...program.env, ...env, LC_ALL: 'en_US.UTF-8' },
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    // Both are awaited together, so that neither the exit nor any output is missed.
    const [errors, [code]] = await Promise.all([text(child.stderr), once(child, 'exit')]);
    return [code, errors];
  });
  expect(await Promise.all(told)).toEqual(cases.map(([, reason]) => [1, expect.stringContaining(reason)]));
  // The reason isn't only printed: a box on the display tells it as well.
  await waitFor('the box', () => isOnDisplay('--onlyvisible', '--name', '^Tessaly did not start$'));
  other.stdin.end();
});

// The second damage leaves a list open, which isn't valid YAML, so the file exists but can't be
// parsed.
test.each<[string, (file: string) => void]>([
  ['missing', file => rmSync(file)],
  ['broken', file => writeFileSync(file, 'main: [')],
])('a %s window configuration is told by its name, and nothing starts', async (_, damage) => {
  const folder = mkdtempSync(join('dist', 'damaged-'));
  // The damage is done to a copy, so the built program stays whole for other tests.
  copyBuilt(folder);
  damage(join(folder, 'windowConfig.yml'));

  const failed = program.start([], join(folder, 'main.js'));
  // The exit code is awaited first, and it must be 1: the program gives up instead of going on
  // without its windows.
  expect(await failed.ended).toBe(1);
  expect(await failed.errors).toContain('windowConfig.yml');
  rmSync(folder, { recursive: true });
});

import { type ChildProcess, spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { createClient, defineInterface } from 'dbus-native';
import { type Browser, chromium, type Page } from 'playwright-core';
import type { PageDesktop } from '../desktop/page';
import type { DeploymentSettings, WindowProps, WindowType } from '../shared/records';
import { browserProcesses } from './desktop';
import { startBus, startDisplay } from './display';
import { pathWithoutPings } from './pings';
import { startPlatform } from './platform';

const newHome = () => mkdtempSync(join(tmpdir(), 'tessaly-'));

/** Repeats `look` until it finds something. */
export async function waitFor<Found>(what: string, look: () => Found | Promise<Found>, timeoutMs = 50_000) {
  const end = Date.now() + timeoutMs;
  for (;;) {
    const found = await look();
    if (found) return found;
    if (Date.now() > end) throw new Error(`waited in vain for ${what}`);
    await new Promise(resolve => setTimeout(resolve, 50));
  }
}

/**
 * A panel for tray icons, because without one the program ends when its main window is closed. It also sends the
 * system's signals for sleep.
 */
async function openPanel(busAddress: string) {
  const panel = createClient({ busAddress, plainValues: true });
  const machine = defineInterface({
    name: 'org.freedesktop.login1.Manager',
    signals: { PrepareForSleep: { args: { isAsleep: 'b' } } },
  });
  panel.exportInterface(machine.impl, '/org/freedesktop/login1', machine.descriptor);
  let service = '';
  const { impl, descriptor } = defineInterface({
    name: 'org.kde.StatusNotifierWatcher',
    methods: {
      RegisterStatusNotifierItem: {
        in: { service: 's' },
        handler: (registered: { service: string }) => void ({ service } = registered),
      },
    },
  });
  panel.exportInterface(impl, '/StatusNotifierWatcher', descriptor);
  await panel.requestName('org.kde.StatusNotifierWatcher', 0);
  return {
    /** Chooses an entry of the program's tray menu. */
    async choose(entry: number) {
      await waitFor('the tray icon', () => service);
      const menu = await panel.getInterface(service, '/Menu', 'com.canonical.dbusmenu');
      await menu.Event(entry, 'clicked', ['i', 0], 0);
    },
    /** Sends the signal that the machine falls asleep or wakes up. */
    sleep: (isAsleep: boolean) => machine.emit.PrepareForSleep(isAsleep),
    close: () => void panel.connection.end(),
  };
}

/** Exists inside the pages: sends requests to the back end. */
declare const tessaly: PageDesktop;

/** The built program with real windows, on its own display and message bus. */
export async function startProgram({
  home = newHome(),
  env = {} as Record<string, string>,
  args = [] as string[],
  script = 'dist/main.js',
  /** The settings of the practice platform. */
  settings = undefined as DeploymentSettings | undefined,
  /** The command that starts the window manager. */
  manager = undefined as string[] | undefined,
} = {}) {
  const config = join(home, 'platform.yml');
  if (settings) writeFileSync(config, JSON.stringify(settings));
  // Files that the program adds to the user's desktop go to its own folder, too.
  const folders = {
    TESSALY_HOME: home,
    XDG_DATA_HOME: join(home, 'data-home'),
    XDG_CONFIG_HOME: join(home, 'config-home'),
  };
  mkdirSync(folders.XDG_CONFIG_HOME, { recursive: true });
  writeFileSync(join(folders.XDG_CONFIG_HOME, 'user-dirs.dirs'), `XDG_DOCUMENTS_DIR="${join(home, 'documents')}"`);
  const bus = await startBus(folders);
  const display = await startDisplay({ manager, session: { ...folders, ...bus.env } });
  const panel = await openPanel(bus.env.DBUS_SESSION_BUS_ADDRESS);
  const surroundings = {
    ...{ ...process.env, ...display.env, ...bus.env, ...folders },
    PATH: pathWithoutPings(home),
    DBUS_SYSTEM_BUS_ADDRESS: bus.env.DBUS_SESSION_BUS_ADDRESS,
    ...(settings && { TESSALY_CONFIG: config }),
    ...env,
  };
  const started: { child: ChildProcess; ended: Promise<number | null> }[] = [];
  /** Starts the program a second time, as the user would. */
  const start = (args: string[] = [], file = script) => {
    const maps = process.env.VITEST ? ['--enable-source-maps'] : []; // they take memory, which benchmarks measure
    const child = spawn(process.execPath, [...maps, file, ...args], {
      stdio: ['ignore', 'ignore', 'pipe'],
      env: { ...surroundings, TESSALY_DEBUGGING_PORT: '1', MALLOC_ARENA_MAX: '2' },
    });
    const errors = text(child.stderr);
    const ended = new Promise<number | null>(resolve => child.once('exit', resolve));
    started.push({ child, ended });
    return { child, ended, errors };
  };
  const first = start(args);
  /** Ends the program by its tray menu, even if it has restarted itself. */
  async function quit() {
    const isGone = () => !browserProcesses(home).length;
    // The program may end before it answers.
    await waitFor('the end of the program', () => isGone() || panel.choose(2).then(isGone, isGone));
    await Promise.all(started.map(({ ended }) => ended));
  }

  let browser: Browser | undefined;
  /** Connects again if the browser was restarted. */
  async function connect() {
    if (browser?.isConnected()) return browser;
    return waitFor('the browser', async () => {
      try {
        const port = readFileSync(join(home, 'browser', 'DevToolsActivePort'), 'utf8').split('\n')[0];
        return (browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`));
      } catch {
        return undefined;
      }
    });
  }

  return {
    ...first,
    home,
    panel,
    env: surroundings,
    start,
    quit,
    connect,
    /** The page of the open window of this type. */
    page: (type: WindowType) =>
      waitFor<Page | undefined>(`the window ${type}`, async () => {
        for (const page of (await connect()).contexts().flatMap(context => context.pages())) {
          const props = await page.evaluate(() => tessaly.call('props')).catch(() => undefined);
          if (props && (props as WindowProps).type === type) return page;
        }
      }),
    async stop() {
      await browser?.close();
      for (const { child } of started) child.kill();
      // Also ends a program that has restarted itself, and waits for the browser, which writes files until its end.
      await quit();
      panel.close();
      await display.stop();
      await bus.stop();
      rmSync(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** The program with its own practice platform. */
export async function startWithPlatform() {
  const platform = await startPlatform({ people: 10 });
  const program = await startProgram({ settings: platform.settings });
  const stop = async () => {
    await program.stop();
    await platform.close();
  };
  return { platform, program, stop };
}

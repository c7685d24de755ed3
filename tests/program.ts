import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { createClient, defineInterface } from 'dbus-native';
import { type Browser, chromium, type Page } from 'playwright-core';
import type { PageDesktop } from '../desktop/page';
import type { DeploymentSettings, WindowProps, WindowType } from '../shared/records';
import { browserProcesses } from '../testing/desktop';
import { startBus, startDisplay } from '../testing/display';
import { startPlatform } from '../testing/platform';

const newHome = () => mkdtempSync(join(tmpdir(), 'tessaly-'));

/** Until `look` finds something. */
export async function waitFor<Found>(what: string, look: () => Found | Promise<Found>, timeoutMs = 20_000) {
  const end = Date.now() + timeoutMs;
  for (;;) {
    const found = await look();
    if (found) return found;
    if (Date.now() > end) throw new Error(`waited in vain for ${what}`);
    await new Promise(resolve => setTimeout(resolve, 50));
  }
}

/** A panel with a place for tray icons, without which the program ends with its main window. */
async function openPanel(busAddress: string) {
  const panel = createClient({ busAddress, plainValues: true });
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
    close: () => void panel.connection.end(),
  };
}

/** What runs inside a page to ask its window's back end. */
declare const tessaly: PageDesktop;

/** The built program in its real windows, on a display and a message bus of their own. */
export async function startProgram({
  home = newHome(),
  env = {} as Record<string, string>,
  args = [] as string[],
  script = 'dist/main.js',
  /** Of the platform that it talks to. */
  settings = undefined as DeploymentSettings | undefined,
} = {}) {
  const config = join(home, 'platform.yml');
  if (settings) writeFileSync(config, JSON.stringify(settings));
  const [display, bus] = [await startDisplay(), await startBus()];
  const panel = await openPanel(bus.env.DBUS_SESSION_BUS_ADDRESS);
  // What the program enters into the user's desktop lands in its own folder as well.
  const folders = {
    TESSALY_HOME: home,
    XDG_DATA_HOME: join(home, 'data-home'),
    XDG_CONFIG_HOME: join(home, 'config-home'),
  };
  const surroundings = {
    ...{ ...process.env, ...display.env, ...bus.env, ...folders },
    ...(settings && { TESSALY_CONFIG: config }),
    ...env,
  };
  /** Starts the program once more, as the user would. */
  const start = (args: string[] = [], file = script) => {
    const child = spawn(process.execPath, ['--enable-source-maps', file, ...args], {
      stdio: ['ignore', 'ignore', 'pipe'],
      env: { ...surroundings, TESSALY_DEBUGGING_PORT: '1' },
    });
    const errors = text(child.stderr);
    const ended = new Promise<number | null>(resolve => child.once('exit', resolve));
    return { child, ended, errors };
  };
  const first = start(args);

  let browser: Browser | undefined;
  /** Also after the browser was started anew. */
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
      first.child.kill();
      await first.ended;
      await waitFor('the end of the browser', () => !browserProcesses(home).length); // it writes until then
      panel.close();
      await display.stop();
      await bus.stop();
      rmSync(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** The program beside a practice platform of its own. */
export async function startWithPlatform() {
  const platform = await startPlatform({ people: 10 });
  const program = await startProgram({ settings: platform.settings });
  const stop = async () => {
    await program.stop();
    await platform.close();
  };
  return { platform, program, stop };
}

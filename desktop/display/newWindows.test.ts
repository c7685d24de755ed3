import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startDisplay } from '../../testing/display';
import { soon } from '../../testing/soon';
import { Connection } from './connection';
import { catchNewWindows } from './newWindows';

let display: Awaited<ReturnType<typeof startDisplay>>;
beforeAll(async () => {
  display = await startDisplay();
  vi.stubEnv('DISPLAY', display.env.DISPLAY);
});
afterAll(() => display.stop());

test('a window manager that is late gets no window that nobody is to see yet', async () => {
  const [own, browser] = (await Promise.all([Connection.open(), Connection.open()])) as [Connection, Connection];
  const next = await catchNewWindows(own);
  const { x, root } = browser;
  const [page, frame] = [x.AllocID(), x.AllocID()];
  const parents = vi.fn();
  browser.onEvent(({ name, wid, parent }) => name === 'ReparentNotify' && wid === page && parents(parent));
  x.CreateWindow(frame, root, 0, 0, 200, 200, 0, 0, 0, 0, { overrideRedirect: 1 });
  const found = next(process.pid);
  x.CreateWindow(page, root, 0, 0, 200, 200, 0, 0, 0, 0, { eventMask: 0x20000 });
  expect(await found).toBe(page);
  await soon(() => expect(parents).toHaveBeenCalled());
  const waitingRoom = parents.mock.lastCall?.[0];
  x.ReparentWindow(page, frame, 0, 0);
  await soon(() => expect(parents.mock.calls.flat().slice(-2)).toEqual([frame, waitingRoom]));
  own.close();
  browser.close();
});

test("the hidden window that the browser's toolkit opens at the first key isn't taken for a page's", async () => {
  const [own, browser, toolkit] = (await Promise.all([1, 2, 3].map(() => Connection.open()))) as Connection[];
  const next = await catchNewWindows(own);
  const open = ({ x, root }: Connection) => {
    const id = x.AllocID();
    x.CreateWindow(id, root, 0, 0, 200, 200, 0, 0, 0, 0, {});
    return id;
  };
  const first = next(process.pid);
  const page = open(browser);
  expect(await first).toBe(page);
  const second = next(process.pid);
  open(toolkit);
  // Each answer comes after what the display has told before: first of the window, then whose it is.
  for (const connection of [toolkit, own, own]) await connection.words(connection.root, '_NET_ACTIVE_WINDOW');
  const otherPage = open(browser);
  expect(await second).toBe(otherPage);
  for (const connection of [own, browser, toolkit]) connection.close();
});

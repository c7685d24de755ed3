import { beforeEach, expect, test, vi } from 'vitest';
import { MemoryDesktop, type MemoryWindow } from '../../desktop/memory.fixture';
import type { HostedView } from '../../desktop/types';
import type { HostedPage } from './views';
import { webAppBridge } from './webApps';

const SITE = 'https://apps.test';
let main: MemoryWindow;
let facility: ReturnType<typeof webAppBridge>;
beforeEach(() => {
  const desktop = new MemoryDesktop();
  main = desktop.openWindow({ path: '' });
  facility = webAppBridge({
    mainWindow: () => main,
    isOwnSite: async site => site === SITE,
    answerMs: 300,
  });
  desktop.answer(facility.handlers);
});

function open(id: string, options: Partial<HostedPage> = {}) {
  const run = vi.fn(async (_script: string) => true);
  let touches = 1;
  const takeTouch = async () => touches-- > 0;
  const view = { id, url: `${SITE}/${id}`, run, takeTouch } as Partial<HostedView> as HostedView;
  const page = { view, origin: SITE, host: main, isAssistant: false, ...options };
  return { run, ask: async (name: string, data?: unknown) => facility.bridge(name, data, page) };
}
const told = (name: string) => main.told.flatMap(event => (event.name === name ? [event.data] : []));

test('all who wait get the first answer, and nobody waits for ever', async () => {
  const [a, b] = [open('a'), open('b')];
  const waiting = [a.ask('get-token'), b.ask('get-token')];
  await vi.waitFor(() => expect(told('getToken')).toHaveLength(2));
  main.page.tell('getTokenAnswer', 'Bearer 1');
  main.page.tell('getTokenAnswer', 'Bearer 2');
  expect(await Promise.all(waiting)).toEqual(['Bearer 1', 'Bearer 1']);
  for (const name of ['get-token', 'get-user-info', 'get-app-lang', 'quon-hide-or-show-nav'])
    await expect(a.ask(name), name).rejects.toThrow('Timeout: No response');
});

test.each([
  ['https://apps.test', true],
  ['https://evil.test', false],
  ['null', false],
])('%s gets a token: %s', async (origin, isOwn) => {
  const page = open('a', { origin, view: { id: 'a', url: `${origin}/` } as HostedView });
  const asked = page.ask('get-token').catch(() => {});
  await vi.waitFor(() => expect(told('getToken')).toHaveLength(1), { timeout: 100 }).catch(() => {});
  main.page.tell('getTokenAnswer', 'Bearer 1');
  expect(await asked).toBe(isOwn ? 'Bearer 1' : undefined);
});

test('a page speaks for itself alone, and says nothing that the main window could stumble over', async () => {
  const app = open('a');
  await app.ask('quon-close-current-tab', 'b');
  app.ask('quon-hide-or-show-nav', { webviewId: 'b', action: false }).catch(() => {});
  const wish = { url: 'https://x.test', title: { toString: 1 }, mini_win: 'yes', isHaveAPPNavbar: 1 };
  await app.ask('quon-open-window', wish);
  await expect(app.ask('quon-open-window', wish)).rejects.toThrow('only who uses the page');
  await open('c').ask('quon-open-window', { title: 'x'.repeat(90_000) });
  expect(told('closeTab')).toEqual(['a']);
  expect(told('showToolBar')).toEqual([{ webviewId: 'a', action: false }]);
  expect(told('openWebApp')).toEqual([
    { url: 'https://x.test', title: '', mini_win: false, isHaveAPPNavbar: true },
    { url: '', title: 'x'.repeat(500), mini_win: false, isHaveAPPNavbar: false },
  ]);
  await expect(app.ask('constructor')).rejects.toThrow('nobody answers');
});

test('the assistant that came last hears of messages, and no other page does', async () => {
  const register = 'chat-assistant-register-listener-to-main';
  const [old, newest] = [open('old', { isAssistant: true }), open('new', { isAssistant: true })];
  for (const page of [old, newest]) await page.ask(register);
  await expect(open('app').ask(register)).rejects.toThrow('only the assistant');
  const elsewhere = open('evil', { isAssistant: true, origin: 'https://evil.test' });
  await expect(elsewhere.ask(register)).rejects.toThrow('nobody answers');
  main.page.tell('tellAssistant', { data: '{"message":"hi"}' });
  expect(old.run).not.toHaveBeenCalled();
  expect(newest.run.mock.calls).toEqual([[expect.stringContaining('{\\"message\\":\\"hi\\"}')]]);
});

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { MemoryWindow } from '../../../desktop/memory.fixture';
import type { WindowType } from '../../../shared/records';
import { openMemoryShell } from '../memory.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const names = (window: MemoryWindow) => window.told.map(({ name }) => name);
const open = ({ main }: { main: MemoryWindow }, type: WindowType, props = {}, only = true) =>
  main.page.call('openWindow', { type, props, only });

test('the program starts with the signed-out main window, shown once it has painted', async () => {
  const { desktop, shell, main } = openMemoryShell();
  expect(await main.page.call('props')).toEqual({
    type: 'main',
    props: { isSignedIn: false, machineId: shell.windows.options.machineId },
  });
  expect(main.bounds).toMatchObject({ width: 1240, height: 800 });
  expect(main.isVisible).toBe(true);
  expect(desktop.web.userAgent).toBe('PC_DESK/Tessaly_Desktop/3.5.0/ Browser TessalyDesktop/3.5.0');

  const early = openMemoryShell();
  const second = early.shell.open() as MemoryWindow;
  expect(second.isVisible).toBe(false);
});

test('the main window hears of its return only when signed in, and not while it starts', () => {
  const { shell, main } = openMemoryShell();
  const comeBack = () => {
    main.blur();
    main.focus();
    return names(main).filter(name => name === 'mainWindowBack').length;
  };
  expect(comeBack()).toBe(0);
  Object.assign(shell.windows.getProps(main.id)?.props ?? {}, { isSignedIn: true });
  expect(comeBack()).toBe(1);
});

test('the main window only hides when it is closed, and comes back at the first call', () => {
  const { shell, main, ends } = openMemoryShell();
  for (const close of [() => main.close(), () => main.page.tell('close')]) {
    close();
    expect(main).toMatchObject({ isDestroyed: false, isVisible: false, isFocused: false, isOnTaskbar: false });
    expect(names(main).at(-1)).toBe('mainWindowHidden');
    shell.windows.showMainWindow();
    expect(main).toMatchObject({ isVisible: true, isFocused: true, isOnTaskbar: true });
  }
  shell.windows.showMainWindow();
  expect(main.isVisible).toBe(false);
  main.minimize();
  shell.windows.showMainWindow();
  expect(main).toMatchObject({ isVisible: true, isMinimized: false });
  expect(ends).toEqual([]);
});

test('a window whose monitor has gone comes back into view', () => {
  const { shell, main } = openMemoryShell();
  for (const isMaximized of [false, true]) {
    main.setBounds({ x: 2500, y: 10, width: 1240, height: 1200 });
    if (isMaximized) main.maximize();
    main.close();
    shell.windows.showMainWindow();
    expect(main.normalBounds).toEqual({ x: 340, y: 0, width: 1240, height: 1040 });
  }
  main.unmaximize();
  main.setBounds({ x: 2500 });
  main.comeIntoView(); // the monitor is taken away while the window is shown
  expect(main.bounds.x).toBe(340);
  main.setBounds({ x: -600 }); // half of it is off the screen, as the user may want it
  main.show();
  expect(main.bounds.x).toBe(-600);
});

test('its last size, without the room for the assistant’s panel, is the size of the next start', async () => {
  const { main, home } = openMemoryShell();
  main.setBounds({ width: 1400, height: 900 });
  await main.page.call('showAssistantPanel', { appTheme: 'light' });
  await main.page.call('showAssistantPanel', { appTheme: 'light' });
  expect(main.bounds.width).toBe(1768);
  main.maximize(); // that is no size of its own
  expect(openMemoryShell({ home }).main.bounds).toMatchObject({ width: 1400, height: 900 });
});

describe('windows kept for reuse', () => {
  test.each<[WindowType, object, object, boolean]>([
    ['image', { url: 'a', windowWidth: 700.2, windowHeight: 500.5 }, { width: 701, height: 501 }, true],
    ['previewImage', { defaultShowUrl: 'a', windowWidth: 720, windowHeight: 600 }, { width: 720 }, true],
    ['chatHistory', { id: 'c1' }, { width: 520, height: 640 }, false],
    ['complexMessageWindow', { id: 'm1' }, { width: 520, height: 640 }, false],
    ['favoriteChatMsgDetailWindow', { id: 'f1' }, { width: 600, height: 720 }, false],
    ['videoPlayer', { id: 'v1' }, { width: 960, height: 565 }, false],
  ])('%s is parked, hidden, and filled again', async (type, props, size, isAnswered) => {
    const app = openMemoryShell();
    const id = await open(app, type, props);
    const window = app.find(type);
    expect([window.id, window.isVisible]).toEqual([id, true]);

    window.page.tell('close');
    expect(window.bounds).toEqual({ x: -10_000, y: -10_000, width: 0, height: 0 });
    expect(names(window).at(-1)).toBe('clearWindow');
    vi.advanceTimersByTime(100);
    expect(window).toMatchObject({ isVisible: false, isFocused: false });

    const other = { ...props, id: 'other', url: 'b', defaultShowUrl: 'b' };
    expect(await open(app, type, other)).toBe(isAnswered ? id : undefined);
    vi.advanceTimersByTime(100);
    expect(window).toMatchObject({ isVisible: true, isOnTaskbar: true, bounds: size });
    expect(window.bounds.x).toBeGreaterThan(0);
    const update = window.told.find(({ name }) => name === 'fillWindow');
    expect(update).toMatchObject({ data: other });
    expect(await window.page.call('props')).toMatchObject({ props: other });
    expect(app.desktop.windows).toHaveLength(2);
  });

  test('a low screen has room for all of them', async () => {
    const app = openMemoryShell();
    app.desktop.screen.workArea.height = 560;
    for (let times = 0; times < 2; times++) {
      await open(app, 'chatHistory');
      vi.advanceTimersByTime(100);
      expect(app.find('chatHistory').bounds).toMatchObject({ y: 0, height: 560 });
    }
  });

  test('a window shown again while it is being parked stays', async () => {
    const app = openMemoryShell();
    await open(app, 'chatHistory');
    const window = app.find('chatHistory');
    window.page.tell('close');
    vi.advanceTimersByTime(50);
    await open(app, 'chatHistory');
    vi.advanceTimersByTime(200);
    expect(window).toMatchObject({ isVisible: true, bounds: { width: 520, height: 640 } });
  });

  test('the same picture is shown without an answer, and a minimised viewer only comes back', async () => {
    const app = openMemoryShell();
    const picture = { url: 'a', windowWidth: 800, windowHeight: 600 };
    await open(app, 'image', picture);
    expect(await open(app, 'image', picture)).toBeUndefined();
    expect(app.find('image').told.at(-1)?.data).toEqual({ ...picture, windowSize: { width: 800, height: 600 } });

    app.find('image').minimize();
    const told = app.find('image').told.length;
    expect(await open(app, 'image', { ...picture, url: 'b' })).toBeUndefined();
    expect([app.find('image').isMinimized, app.find('image').told.length]).toEqual([false, told]);
  });

  test('the desktop’s own close hides them on Linux and destroys a picture viewer on Windows', async () => {
    for (const [platform, isDestroyed] of [
      ['linux', false],
      ['win32', true],
    ] as const) {
      const app = openMemoryShell({ platform });
      await open(app, 'image', { windowWidth: 800, windowHeight: 600 });
      const window = app.find('image');
      window.close();
      expect([window.isDestroyed, window.isVisible]).toEqual([isDestroyed, false]);
      expect(app.shell.windows.getWinByType('image')).toBe(isDestroyed ? undefined : window.id);
    }
  });
});

test('a link window is filled on request, and a second one stands beside it', async () => {
  const app = openMemoryShell();
  const first = await open(app, 'linkView', { url: 'a' });
  const window = app.find('linkView');
  expect(window.isMaximized).toBe(true);
  expect(await open(app, 'linkView', { url: 'b' })).toBeUndefined();
  expect(window.told.at(-1)).toEqual({ name: 'showLink', data: { url: 'b' } });

  const second = await open(app, 'linkView', { url: 'c' }, false);
  expect(second).not.toBe(first);
  app.find('linkView').page.tell('close');
  await vi.waitFor(() => expect(app.shell.windows.getWinByType('linkView')).toBeUndefined());
  expect(app.shell.windows.getWinById(first)).toBe(window);
  window.close(); // by the desktop: a hidden page would go on playing
  expect(window.isDestroyed).toBe(true);
});

test('another light app gets a new small window in place of the old one', async () => {
  const app = openMemoryShell();
  const first = await open(app, 'webAppSmallWindow', { uri: 'a' });
  expect(await open(app, 'webAppSmallWindow', { uri: 'a' })).toBeUndefined();
  expect(await open(app, 'webAppSmallWindow', { uri: 'b' })).not.toBe(first);
  expect(app.desktop.windows).toHaveLength(2);
});

test('the capture windows of all displays go together, the primary display’s last', () => {
  const { shell, desktop } = openMemoryShell({ platform: 'win32' });
  const closed: string[] = [];
  for (const name of ['primary', 'left', 'right']) {
    const window = shell.windows.create('screenCapture', { isPrimary: name === 'primary', width: 800, height: 600 });
    window.on('closed', () => void closed.push(name));
  }
  shell.windows.close(shell.windows.screenCaptureIds[0]);
  expect(closed).toEqual(['right', 'left', 'primary']);
  expect(desktop.windows).toHaveLength(1);
});

test('a change of enterprise closes the windows of the login but the favorite', async () => {
  const app = openMemoryShell();
  for (const type of ['chatHistory', 'linkView', 'appSettings', 'favoriteChatMsgDetailWindow'] as const)
    await open(app, type);
  app.main.page.tell('willChangeEnterprise');
  expect(app.desktop.windows).toEqual([app.main, app.find('favoriteChatMsgDetailWindow')]);
});

test('each of two link windows hears of a new theme and language, and goes with its enterprise', async () => {
  const app = openMemoryShell();
  for (const url of ['a', 'b']) await open(app, 'linkView', { url }, false);
  const links = app.desktop.windows.slice(1);
  app.main.page.tell('changeTheme', { appTheme: 'dark' });
  app.main.page.tell('changeLocale', { lang: 'zh-CN' });
  expect(links.map(names)).toEqual(Array(2).fill(['maximize', 'themeChanged', 'changeLocale']));
  app.main.page.tell('willChangeEnterprise');
  expect(app.desktop.windows).toEqual([app.main]);
});

test('a history window leads to its message in the main window, also where that is hidden', async () => {
  const app = openMemoryShell();
  await open(app, 'chatHistory');
  app.main.hide();
  const message = { msg: { id: 'm1' } as never };
  app.find('chatHistory').page.tell('locateMessage', message);
  expect([app.main.isVisible, app.main.told.at(-1)]).toEqual([true, { name: 'locateMessage', data: message }]);
});

describe('the assistant', () => {
  test.each<[string, number, [number, number], [number, number]]>([
    ['room on the right', 1920, [100, 1240], [100, 1608]],
    ['room on both sides together', 1920, [400, 1240], [312, 1608]],
    ['nearly as wide as the screen', 1600, [0, 1500], [0, 1568]],
    ['in the middle of the same screen', 1600, [180, 1240], [32, 1568]],
    ['a small screen', 1280, [0, 1100], [0, 1254]],
    ['nearly all of a small screen', 1280, [20, 1260], [20, 1260]],
    ['a second screen', 1920, [2000, 1240], [2000, 1608]],
    ['a full large screen', 1920, [0, 1920], [0, 1920]],
  ])('its panel widens the main window and gives the room back: %s', async (_, screen, [x, width], after) => {
    const { desktop, main } = openMemoryShell();
    desktop.screen.workArea.width = screen;
    desktop.screen.monitors.push({ x: 1920, y: 0, width: 1920, height: 1080 });
    main.setBounds({ x, y: 5, width, height: 800 });
    expect(await main.page.call('showAssistantPanel', { appTheme: 'light' })).toBe('success');
    const minimumSize = [Math.min(1328, after[1]), 600];
    expect(main).toMatchObject({ bounds: { x: after[0], y: 5, width: after[1] }, minimumSize });
    expect(await main.page.call('hideAssistantPanel', { appTheme: 'light' })).toBe('success');
    expect(main).toMatchObject({ bounds: { width }, minimumSize: [960, 600] });
  });

  test('its panel leaves a maximised window as it is, and the window’s own size with it', async () => {
    const { main } = openMemoryShell();
    const show = () => main.page.call('showAssistantPanel', { appTheme: 'light' });
    const hide = () => main.page.call('hideAssistantPanel', { appTheme: 'light' });
    main.setBounds({ x: 100, width: 1240 });
    main.maximize();
    await show();
    expect(main).toMatchObject({ bounds: { width: 1920 }, minimumSize: [960, 600] });
    main.unmaximize();
    expect(main.bounds).toMatchObject({ x: 100, width: 1608 });
    main.maximize();
    await hide();
    expect(main.bounds.width).toBe(1920);
    main.unmaximize();
    expect(main.bounds).toMatchObject({ x: 100, width: 1240 });
  });

  test('its own window stands left of the main window and follows its size', async () => {
    const app = openMemoryShell();
    app.main.setBounds({ x: 200, y: 50 });
    await open(app, 'intelligentAssistant', { url: 'a' });
    const side = app.find('intelligentAssistant');
    expect(side.bounds).toEqual({ x: 0, y: 50, width: 360, height: 800 });
    expect([app.main.bounds.x, side.options.parent]).toEqual([365, app.main]);
    app.main.setBounds({ x: 500, height: 700 });
    expect(side.bounds).toEqual({ x: 135, y: 50, width: 360, height: 700 });
  });
});

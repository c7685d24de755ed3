import type { DesktopWindow, HostedView } from '../../desktop/types';
import { log } from '../log';
import { openWindow } from './windows/openWindow';
import { bringUp } from './windows/visibility';
import type { WindowFactory } from './windows/windowFactory';

/** The scheme of links that start this program. */
export const SCHEME = 'quoncloud';
const SETTLED_MS = 1000;

/** Hands a link of the program's own scheme to the main window. It waits there until somebody is signed in. */
export function followOwnLink(windows: WindowFactory, url = '') {
  if (url.includes(`${SCHEME}://`)) windows.find('main')?.tell('openLink', { url }, { waits: true });
}

/** The program was started a second time: brings up its window and follows the link, which is the last argument. */
export function startedAgain(windows: WindowFactory, args: string[]) {
  const main = windows.find('main');
  if (!main) return;
  bringUp(main);
  followOwnLink(windows, args.at(-1));
}

/**
 * A hosted page opens a new window: the program opens its own when the link asks for it, otherwise the page around
 * decides.
 */
export function openForHostedPage(windows: WindowFactory, url: string, view: HostedView, host: DesktopWindow) {
  if (url.includes('needNewWindowOnDesktop=true')) void openWindow(windows, { type: 'linkView', props: { url } });
  else host.tell('hostedWindowWanted', { webviewId: view.id, url });
}

/** Reports changes of the screens, which explain windows that are out of place. */
export function followDisplay(windows: WindowFactory) {
  return windows.desktop.on('display-changed', () => {
    const { size, workArea, scaleFactor } = windows.desktop.screen;
    const main = windows.find('main');
    if (!main) return;
    windows.events.emit('report', 'display-metrics-changed', {
      screenWidth: size.width,
      screenHeight: size.height,
      scaleFactor,
      workAreaWidth: workArea.width,
      workAreaHeight: workArea.height,
      winWidth: main.bounds.width,
      winHeight: main.bounds.height,
    });
    setTimeout(() => log.warn('main window after a change of the display', main.bounds), SETTLED_MS);
  });
}

/** Logs and reports errors that nobody caught, so that the program goes on. */
export function outliveFailures(windows: WindowFactory) {
  const follow = (event: 'uncaughtException' | 'unhandledRejection') => {
    const report = (failure: unknown) => {
      log.error(event, failure);
      if (windows.options.isDevelopment) return;
      const { stack, message } = (failure ?? {}) as Partial<Error>;
      windows.events.emit('report', `main process ${event}`, { error: stack ?? message ?? '' });
    };
    process.on(event, report);
    return () => void process.off(event, report);
  };
  const ends = [follow('uncaughtException'), follow('unhandledRejection')];
  return () => {
    for (const end of ends) end();
  };
}

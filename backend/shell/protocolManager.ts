import type { DesktopWindow } from '../../desktop/types';
import { SCHEME, startedAgain } from './applicationEvents';
import { openLink } from './outside';
import { bringUp } from './windows/visibility';
import type { WindowFactory } from './windows/windowFactory';

const isWebAddress = (text: string) => /^https?:/i.test(text) && URL.canParse(text);

/** Opens a conversation in the main window, in place of the link window that leads to it. */
function jump(windows: WindowFactory, cid: string, from?: DesktopWindow) {
  const link = windows.findAll(['linkView']).find(window => window === from) ?? windows.find('linkView');
  link?.destroy();
  const main = windows.find('main');
  if (!main) return;
  bringUp(main);
  main.tell('enterChannel', { cid });
}

/** What each of the program's own schemes does; `rest` is the text after "scheme://". */
const actions: Record<string, (windows: WindowFactory, rest: string, from?: DesktopWindow) => void> = {
  'bexa-url': ({ desktop }, url) => {
    if (isWebAddress(url)) void openLink(desktop.services, url);
  },
  'bexa-link': (windows, url) => {
    if (isWebAddress(url)) bringUp(windows.create('linkView', { url }));
  },
  'bexa-tessaly-cmd': (windows, rest, from) => {
    const [command] = rest.split('/');
    if (command === 'jump') jump(windows, new URL(rest, 'http://any').searchParams.get('chatroom') ?? '', from);
  },
  // Clicked in another program, such a link starts this one.
  [SCHEME]: (windows, rest) => startedAgain(windows, [`${SCHEME}://${rest}`]),
};
export const schemes = Object.keys(actions);

/**
 * Follows links that do something instead of showing a page. Hosted pages may use them only right after a click of the
 * user.
 */
export class ProtocolManager {
  constructor(private readonly windows: WindowFactory) {}

  register() {
    this.windows.desktop.on('link', (url, from) => {
      const [, scheme = '', rest = ''] = /^([\w-]+):\/\/(.*)$/s.exec(url) ?? [];
      const act = Object.hasOwn(actions, scheme) ? actions[scheme] : undefined;
      if (act) act(this.windows, rest, from);
      // Our own pages stay where they are: links to other sites open in the browser.
      else void openLink(this.windows.desktop.services, url);
    });
  }
}

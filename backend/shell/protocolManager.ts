import { SCHEME, startedAgain } from './applicationEvents';
import { openLink } from './outside';
import { bringUp } from './windows/visibility';
import type { WindowFactory } from './windows/windowFactory';

const isWebAddress = (text: string) => /^https?:/i.test(text) && URL.canParse(text);

/** Opens a conversation of the user's list in the main window; its own page knows which. */
function jump(windows: WindowFactory, cid: string) {
  windows.find('linkview')?.destroy();
  const main = windows.find('main');
  if (!main) return;
  bringUp(main);
  main.tell('bexa-jump-channel', { cid });
}

/** What the program's own schemes do with the text behind "scheme://". */
const actions: Record<string, (windows: WindowFactory, rest: string) => void> = {
  'bexa-url': ({ desktop }, url) => {
    if (isWebAddress(url)) void openLink(desktop.services, url);
  },
  'bexa-link': (windows, url) => {
    if (isWebAddress(url)) bringUp(windows.create('linkview', { url }));
  },
  'bexa-tessaly-cmd': (windows, rest) => {
    const [command] = rest.split('/');
    if (command === 'jump') jump(windows, new URL(rest, 'http://any').searchParams.get('chatroom') ?? '');
  },
  // From any other program such a link starts this one.
  [SCHEME]: (windows, rest) => startedAgain(windows, [`${SCHEME}://${rest}`]),
};
export const schemes = Object.keys(actions);

/** Follows addresses that act instead of showing something. Hosted pages load them only after a touch of their user. */
export class ProtocolManager {
  constructor(private readonly windows: WindowFactory) {}

  register() {
    this.windows.desktop.on('link', url => {
      const [, scheme = '', rest = ''] = /^([\w-]+):\/\/(.*)$/s.exec(url) ?? [];
      if (Object.hasOwn(actions, scheme)) actions[scheme](this.windows, rest);
      // Our own pages never leave their place for another site's.
      else void openLink(this.windows.desktop.services, url);
    });
  }
}

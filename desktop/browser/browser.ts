import type { Chromium } from './chromium';
import type { Events, Session } from './devTools';

type Target = Events['Target.attachedToTarget'];

/** A page that waits to be run, with its window on the display where there is one. */
export interface OpenedPage {
  session: Session;
  targetId: string;
  displayWindow?: number;
}

/** Opens the browser's windows, one after the other: that is how pages and windows of the display are matched. */
export class Browser {
  readonly session: Session;
  /** An empty page in a window that is never shown: from it all others are opened. */
  readonly keeper: Promise<OpenedPage>;
  #keeperId?: string;
  #opening: Promise<unknown>;
  #expected?: (page: OpenedPage) => void;

  constructor(
    private readonly chromium: Chromium,
    private readonly nextDisplayWindow?: (browserPid: number) => Promise<number>,
  ) {
    this.session = chromium.devTools.browser;
    this.session.on('Target.attachedToTarget', target => this.#attached(target));
    this.keeper = this.#next();
    this.#opening = this.keeper.then(({ session }) => session.send('Runtime.runIfWaitingForDebugger'));
    // Only so does it tell of crashed pages.
    void this.session.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] });
    void this.session.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'page' }],
    });
  }

  open(url: string, { width, height }: { width: number; height: number }) {
    const opened = this.#opening.then(async () => {
      const { session } = await this.keeper;
      const next = this.#next();
      const features = `popup,noopener,width=${width},height=${height}`;
      void session.send('Runtime.evaluate', {
        expression: `void open(${JSON.stringify(url)}, '', ${JSON.stringify(features)})`,
        userGesture: true,
      });
      return next;
    });
    this.#opening = opened.catch(() => {});
    return opened;
  }

  sessionOf(id: string) {
    return this.chromium.devTools.session(id);
  }
  closePage(targetId: string) {
    void this.session.send('Target.closeTarget', { targetId });
  }

  async end() {
    const { process } = this.chromium;
    if (process.exitCode !== null || process.signalCode !== null) return;
    const gone = new Promise(resolve => process.once('exit', resolve));
    void this.session.send('Browser.close');
    await gone;
  }

  async #next(): Promise<OpenedPage> {
    const attached = new Promise<OpenedPage>(resolve => {
      this.#expected = resolve;
    });
    const [page, displayWindow] = await Promise.race([
      Promise.all([attached, this.nextDisplayWindow?.(this.chromium.process.pid as number)]),
      this.chromium.ended.then(() => Promise.reject(new Error('the browser has ended'))),
    ]);
    return { ...page, displayWindow };
  }

  #attached({ sessionId, targetInfo: { targetId, url, openerId } }: Target) {
    // Known from here on, so that none of its events is missed.
    const session = this.sessionOf(sessionId);
    // The keeper is the first, and has no opener.
    if (openerId === this.#keeperId && !url.startsWith('devtools:')) {
      this.#keeperId ??= targetId;
      return this.#expected?.({ session, targetId });
    }
    void session.send('Runtime.runIfWaitingForDebugger');
    // A window that nobody here asked for; a page that still waits would hold its opener.
    if (!url.startsWith('devtools:')) this.closePage(targetId);
  }
}

import type { Size } from '../types';
import type { Chromium } from './chromium';
import type { Events, Session } from './devTools';

type Target = Events['Target.attachedToTarget'];

interface NewPage {
  session: Session;
  targetId: string;
  /** Its window on the display, where there is one. */
  displayWindow?: number;
}
/** A page that shows nothing yet, so that its session can be set up before. */
export interface OpenedPage extends NewPage {
  /** Has it load its address. */
  start(): void;
}

/** Waits for the page's first document of its own, and not for the empty one that the browser began with. */
const hasLoaded = (page: NewPage) =>
  new Promise<NewPage>(resolve => {
    let isOwn = false;
    page.session.on('Page.frameNavigated', ({ frame }) => {
      isOwn ||= frame.id === page.targetId && !frame.url.startsWith('data:');
    });
    page.session.on('Page.domContentEventFired', () => {
      if (isOwn) resolve(page);
    });
  });

/** Opens the browser's windows. */
export class Browser {
  readonly session: Session;
  /** The page that the browser starts with: the first window takes it, since any other would come later. */
  readonly #first: Promise<NewPage>;
  /** An empty page in a window that is never shown, from which all later windows are opened. */
  #keeper?: Promise<NewPage>;
  #openerId?: string;
  #expected?: (page: NewPage) => void;
  #opening: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly chromium: Chromium,
    private readonly nextDisplayWindow?: (browserPid: number) => Promise<number>,
  ) {
    this.session = chromium.devTools.browser;
    this.session.on('Target.attachedToTarget', target => this.#attached(target));
    this.#first = this.#next();
    this.#first.catch(() => {}); // whoever opens a window hears of it
    // Only so does it tell of crashed pages.
    void this.session.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] });
    void this.session.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'page' }, { type: 'service_worker' }, { type: 'shared_worker' }],
    });
  }

  /** A page that is always there. */
  get page() {
    return this.#keeper ?? this.#first;
  }

  async open(url: string, size: Size): Promise<OpenedPage> {
    if (this.#keeper !== undefined) {
      const page = await this.#openFrom(this.#keeper, url, size);
      return { ...page, start: () => void page.session.send('Runtime.runIfWaitingForDebugger') };
    }
    const loaded = this.#first.then(hasLoaded);
    this.#keeper = this.#openFrom(loaded, 'about:blank', { width: 100, height: 100 });
    this.#keeper.then(keeper => keeper.session.send('Runtime.runIfWaitingForDebugger')).catch(() => {});
    const page = await this.#first;
    const start = async () => {
      // The new document may get another process, which knows only of what the old one has answered.
      await page.session.send('Page.getFrameTree');
      await page.session.send('Page.navigate', { url });
      await loaded;
      // There is no way back to the empty page.
      await page.session.send('Page.resetNavigationHistory');
    };
    return { ...page, start: () => void start().catch(() => {}) };
  }

  /** One after the other: that is how pages and windows of the display are matched. */
  #openFrom(opener: Promise<NewPage>, url: string, { width, height }: Size) {
    const features = `popup,noopener,width=${width},height=${height}`;
    const expression = `void open(${JSON.stringify(url)}, '', ${JSON.stringify(features)})`;
    const opened = this.#opening.then(async () => {
      const { session, targetId: frameId } = await opener;
      this.#openerId = frameId;
      const next = this.#next();
      const ask = async () => {
        // Our pages hand their own new windows to the back end: what they have changed isn't seen from a world apart.
        const { executionContextId: contextId } = await session.send('Page.createIsolatedWorld', { frameId });
        await session.send('Runtime.evaluate', { expression, contextId, userGesture: true });
      };
      // A page that is loaded anew just then has to be asked again. It may not answer before the new page runs.
      const asked = ask().catch(ask).catch(ask);
      return Promise.race([next, asked.then(() => next)]);
    });
    this.#opening = opened.catch(() => {});
    return opened;
  }

  /** Doesn't ask the page's guard. The page that all others come from stays until that is done. */
  close(targetId: string) {
    const close = () => this.session.send('Target.closeTarget', { targetId });
    this.page.then(close).catch(() => {});
  }

  sessionOf(id: string) {
    return this.chromium.devTools.session(id);
  }
  /** Those of all pages, and of the frames of other sites in them. */
  get sessions() {
    return this.chromium.devTools.sessions;
  }

  async end() {
    const { process } = this.chromium;
    if (process.exitCode !== null || process.signalCode !== null) return;
    const gone = new Promise(resolve => process.once('exit', resolve));
    void this.session.send('Browser.close');
    await gone;
  }

  async #next(): Promise<NewPage> {
    const attached = new Promise<NewPage>(resolve => {
      this.#expected = resolve;
    });
    const [page, displayWindow] = await Promise.race([
      Promise.all([attached, this.nextDisplayWindow?.(this.chromium.process.pid as number)]),
      this.chromium.ended.then(() => Promise.reject(new Error('the browser has ended'))),
    ]);
    return { ...page, displayWindow };
  }

  #attached({ sessionId, targetInfo: { targetId, type, url, openerId } }: Target) {
    if (type !== 'page') return; // workers are let go where their cookies are looked at
    // Known from here on, so that none of its events is missed.
    const session = this.sessionOf(sessionId);
    const isOwn = openerId === this.#openerId && !url.startsWith('devtools:');
    if (isOwn && this.#expected) {
      const expected = this.#expected;
      this.#expected = undefined;
      return expected({ session, targetId });
    }
    void session.send('Runtime.runIfWaitingForDebugger');
    // A window that nobody here asked for; a page that still waits would hold its opener.
    if (!url.startsWith('devtools:')) void this.session.send('Target.closeTarget', { targetId });
  }
}

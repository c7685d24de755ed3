import { setTimeout as sleep } from 'node:timers/promises';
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
/** A page that hasn't loaded anything yet, so that its session can be set up first. */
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

/**
 * The hidden page is opened this long after the first window has loaded, or when it is needed: opening it stops that
 * window's page for 30 ms and keeps the whole browser busy, just when people wait for their first view.
 */
const KEEPER_AFTER_MS = 2000;

/** What a page stores reaches the disk within this time. A browser that ends earlier may lose it. */
const STORING_MS = 1000;

/**
 * A browser that hasn't ended after this time waits for something that doesn't answer, such as a network drive. A busy
 * machine needs long for it, and a browser that is killed loses cookies.
 */
const ENDING_MS = 30_000;

/** Opens the browser's windows. */
export class Browser {
  readonly session: Session;
  /** The page that the browser starts with: the first window takes it, since any other would come later. */
  readonly #first: Promise<NewPage>;
  /** An empty page in a window that is never shown, from which all later windows are opened. */
  #keeper?: Promise<NewPage>;
  #needKeeper = () => {};
  /** Those that are open, the oldest first. */
  readonly #pages = new Map<string, NewPage>();
  #openerId?: string;
  #expected?: (page: NewPage) => void;
  #opening: Promise<unknown> = Promise.resolve();
  #storedAt = 0;

  constructor(
    private readonly chromium: Chromium,
    private readonly nextDisplayWindow?: (browserPid: number) => Promise<number>,
  ) {
    this.session = chromium.devTools.browser;
    this.session.on('Target.attachedToTarget', target => this.#attached(target));
    this.#first = this.#next();
    this.#first.catch(() => {}); // `open` rejects as well, and its caller deals with it
    this.session.on('Target.targetDestroyed', ({ targetId }) => void this.#pageEnded(targetId));
    // Without this the browser doesn't report crashed pages.
    void this.session.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] });
    void this.session.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'page' }, { type: 'service_worker' }, { type: 'shared_worker' }],
    });
  }

  /** A page that exists as long as the browser, for commands that need any page. */
  get page() {
    this.#needKeeper();
    return this.#keeper ?? this.#first;
  }

  async open(url: string, size: Size): Promise<OpenedPage> {
    if (this.#keeper !== undefined) {
      this.#needKeeper();
      const page = await this.#openFrom(this.#keeper, url, size);
      return { ...page, start: () => void page.session.send('Runtime.runIfWaitingForDebugger') };
    }
    const loaded = this.#first.then(hasLoaded);
    this.#keep(loaded);
    const page = await this.#first;
    const start = async () => {
      // The page may continue in another process, which takes over only what this one has carried out: so its answer is
      // awaited.
      await page.session.send('Page.getFrameTree');
      await page.session.send('Page.navigate', { url });
      await loaded;
      // Otherwise the history would lead back to the empty page.
      await page.session.send('Page.resetNavigationHistory');
    };
    return { ...page, start: () => void start().catch(() => {}) };
  }

  /** Opens the hidden page from any other, once there is one. */
  #keep(loaded?: Promise<NewPage>) {
    const isNeeded = new Promise<void>(resolve => {
      this.#needKeeper = resolve;
    });
    const opener = async () => {
      await loaded;
      await Promise.race([isNeeded, sleep(KEEPER_AFTER_MS)]);
      return [...this.#pages.values()][0] as NewPage;
    };
    this.#keeper = this.#openFrom(opener(), 'about:blank', { width: 100, height: 100 });
    this.#keeper.then(keeper => keeper.session.send('Runtime.runIfWaitingForDebugger')).catch(() => {});
  }

  /** The hidden page may be closed from outside, and nothing could be opened without it. */
  async #pageEnded(targetId: string) {
    this.#pages.delete(targetId);
    const keeper = await this.#keeper?.catch(() => undefined);
    if (keeper?.targetId === targetId) this.#keep();
  }

  /** Opens one page at a time: the next window on the display then belongs to it. */
  #openFrom(opener: Promise<NewPage>, url: string, { width, height }: Size) {
    const features = `popup,noopener,width=${width},height=${height}`;
    const expression = `void open(${JSON.stringify(url)}, '', ${JSON.stringify(features)})`;
    const opened = this.#opening.then(async () => {
      const { session, targetId: frameId } = await opener;
      this.#openerId = frameId;
      const next = this.#next();
      const ask = async () => {
        // Our pages replace `open`, so that new windows go to the back end; an isolated world still has the browser's
        // own.
        const { executionContextId: contextId } = await session.send('Page.createIsolatedWorld', { frameId });
        await session.send('Runtime.evaluate', { expression, contextId, userGesture: true });
      };
      // Repeated because it fails while the page is being reloaded. The new page may be there before the answer, which
      // then isn't awaited.
      const asked = ask().catch(ask).catch(ask);
      return Promise.race([next, asked.then(() => next)]);
    });
    this.#opening = opened.catch(() => {});
    return opened;
  }

  /** Closes a page without asking it. Waits for the hidden page first, since that is opened from the first window. */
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

  /**
   * Notes when one of our pages stores something, so that the browser doesn't end before it is on disk. Hosted pages are
   * left out: the browser tells every text that is stored, and theirs may be long.
   */
  followStorage(session: Session) {
    for (const change of ['ItemAdded', 'ItemUpdated', 'ItemRemoved', 'ItemsCleared'] as const)
      session.on(`DOMStorage.domStorage${change}`, () => void (this.#storedAt = performance.now()));
    void session.send('DOMStorage.enable');
  }

  async end() {
    const { process } = this.chromium;
    await Promise.race([sleep(Math.max(0, this.#storedAt + STORING_MS - performance.now())), this.chromium.ended]);
    if (process.exitCode !== null || process.signalCode !== null) return;
    const gone = new Promise(resolve => process.once('exit', resolve));
    void this.session.send('Browser.close');
    await Promise.race([gone, sleep(ENDING_MS, undefined, { ref: false })]);
    process.kill('SIGKILL');
  }

  async #next(): Promise<NewPage> {
    const attached = new Promise<NewPage>(resolve => {
      this.#expected = resolve;
    });
    const [page, displayWindow] = await Promise.race([
      Promise.all([attached, this.nextDisplayWindow?.(this.chromium.process.pid as number)]),
      this.chromium.ended.then(() => Promise.reject(new Error('the browser has ended'))),
    ]);
    const opened = { ...page, displayWindow };
    this.#pages.set(page.targetId, opened);
    return opened;
  }

  #attached({ sessionId, targetInfo: { targetId, type, url, openerId } }: Target) {
    if (type !== 'page') return; // `Cookies` follows workers, and lets them start
    // The session has to exist before the next message comes, or its first events are lost.
    const session = this.sessionOf(sessionId);
    const isOwn = openerId === this.#openerId && !url.startsWith('devtools:');
    if (isOwn && this.#expected) {
      const expected = this.#expected;
      this.#expected = undefined;
      return expected({ session, targetId });
    }
    void session.send('Runtime.runIfWaitingForDebugger');
    // Closes windows that weren't opened here. They were let go before, since a page that waits also stops the one that
    // opened it.
    if (!url.startsWith('devtools:')) void this.session.send('Target.closeTarget', { targetId });
  }
}

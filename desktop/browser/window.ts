import type { DesktopWindow } from '../types';
import { type Frame, WindowModel } from '../windowModel';
import type { Page } from './page';

/** How long a page that has loaded may show nothing before its window counts as ready all the same. */
const BLANK_MS = 1000;

/** The browser's colour for "#rrggbb" or "#rrggbbaa". */
function parseColor(color: string) {
  const [r, g, b, a] = (color.slice(1).match(/../g) ?? []).map(part => Number.parseInt(part, 16));
  return { r, g, b, a: a === undefined ? 1 : a / 255 };
}

/** A window whose page runs in the browser. The model is there at once; page and frame follow, and may be replaced. */
export class BrowserWindow extends WindowModel implements DesktopWindow {
  page?: Page;
  #isLoaded = false;
  /** What was told before the page could listen. */
  #untold: { name: string; data: unknown }[] = [];

  /** Gives the model a page and, once that has painted, its frame. */
  attach(page: Page, frame: Frame | undefined) {
    const { session, targetId } = page;
    this.page = page;
    const ready = () => {
      if (this.page !== page || this.isReady) return;
      this.isReady = true;
      this.frame = frame;
      if (this.isVisible) frame?.show();
      this.emit('ready-to-show');
    };
    session.on('Page.frameStartedNavigating', ({ frameId }) => {
      if (frameId !== targetId) return;
      this.#isLoaded = false;
      this.emit('page-loading');
    });
    session.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId === targetId) this.emit('page-stopped-loading');
    });
    session.on('Page.domContentEventFired', () => {
      if (page.hasDocument) this.emit('page-document-ready');
    });
    session.on('Page.loadEventFired', () => {
      if (!page.hasDocument) return;
      this.#isLoaded = true;
      for (const { name, data } of this.#untold.splice(0)) page.tell(name, data);
      setTimeout(ready, BLANK_MS);
      this.emit('page-loaded');
    });
    session.on('Page.lifecycleEvent', ({ name }) => {
      if (name === 'firstPaint') ready();
    });
    this.#paintBackground();
  }
  isReady = false;

  override setBackgroundColor(color: string) {
    this.backgroundColor = color;
    this.#paintBackground();
  }
  #paintBackground() {
    if (!this.backgroundColor) return;
    const color = parseColor(this.backgroundColor);
    void this.page?.session.send('Emulation.setDefaultBackgroundColorOverride', { color });
  }

  tell(name: string, data?: unknown) {
    if (this.#isLoaded) this.page?.tell(name, data);
    else if (!this.isDestroyed) this.#untold.push({ name, data });
  }
  reload() {
    void this.page?.session.send('Page.reload');
  }
  openDeveloperTools() {
    if (this.page) void this.page.session.send('Target.openDevTools', { targetId: this.page.targetId });
  }
}

import type { Frame, WindowModel } from '../windowModel';
import type { Session } from './devTools';

/** A window that nobody sees: its page has the window's size, and the model is all the rest. */
export class HeadlessFrame implements Frame {
  readonly id = 0;
  readonly #windowId: Promise<number | undefined>;

  constructor(
    private readonly browser: Session,
    targetId: string,
    private readonly window: WindowModel,
  ) {
    this.#windowId = browser.send('Browser.getWindowForTarget', { targetId }).then(
      ({ windowId }) => windowId,
      () => undefined,
    );
  }

  updateBounds() {
    const { width, height } = this.window.bounds;
    const bounds = { width: Math.max(1, width), height: Math.max(1, height) };
    void this.#windowId.then(windowId => {
      if (windowId) void this.browser.send('Browser.setWindowBounds', { windowId, bounds });
    });
  }
  updateState() {
    this.updateBounds();
  }
  show() {}
  hide() {}
  focus() {}
  blur() {}
  updateMinimumSize() {}
  updateBackground() {}
  setIcon() {}
  offerHandle() {}
  release() {}
}

import type { XEvent } from 'x11';
import type { DragPart } from '../page/end';
import type { Point } from '../types';
import { type Connection, FROM_PAGER } from './connection';

/** What _NET_WM_MOVERESIZE calls the parts. */
const DIRECTIONS: Record<DragPart, number> = { nw: 0, n: 1, ne: 2, e: 3, se: 4, s: 5, sw: 6, w: 7, title: 8 };
const INPUT_ONLY = 2;
/** The handle's width and height. It covers a window of any size, as the rest is cut off. */
const SIDE = 32_767;
const LEFT_BUTTON = 1;
const ANY_MODIFIER = 1 << 15;
/** ButtonPress, ButtonRelease and PointerMotion. */
const POINTER_EVENTS = 4 | 8 | 64;
const ASYNCHRONOUS = 1;
/** The pointer may go this far in a click before it drags. */
const CLICK_LENGTH = 3;
const NEXT_CLICK_MS = 400;

type Press = Point & { part?: DragPart; time: number; count: number };

/**
 * An invisible window over the page while the pointer is on a part that moves or resizes the window. It catches the
 * press, so that the window manager can do the moving: it couldn't if the browser had the pointer.
 */
export class Handle {
  readonly #id: number;
  #part?: DragPart;
  /** The last press; the button may still be down. */
  #press?: Press;
  #isHeld = false;
  readonly #stopListening: () => void;

  /** `click` hands presses that weren't a drag to the page, with their place in the display's pixels. */
  constructor(
    private readonly connection: Connection,
    private readonly window: number,
    private readonly click: (at: Point, count: number) => void,
  ) {
    const { x } = connection;
    this.#id = x.AllocID();
    x.CreateWindow(this.#id, window, 0, 0, SIDE, SIDE, 0, 0, INPUT_ONLY, 0, {});
    x.GrabButton(this.#id, 0, POINTER_EVENTS, ASYNCHRONOUS, ASYNCHRONOUS, 0, 0, LEFT_BUTTON, ANY_MODIFIER);
    this.#stopListening = connection.onEvent(event => {
      if (event.wid === this.#id) this.#hear(event);
    });
  }
  release() {
    this.#stopListening();
  }

  /** What the pointer is on now. */
  offer(part?: DragPart) {
    this.#part = part;
    if (!this.#isHeld) this.#place();
  }
  #place() {
    if (this.#part) this.connection.x.MapWindow(this.#id);
    else this.connection.x.UnmapWindow(this.#id);
  }

  #hear({ name, time = 0, rootx = 0, rooty = 0, x = 0, y = 0 }: XEvent) {
    const press = this.#press;
    const isNear = press && Math.hypot(rootx - press.x, rooty - press.y) <= CLICK_LENGTH;
    if (name === 'ButtonPress') {
      const count = isNear && time - press.time < NEXT_CLICK_MS ? press.count + 1 : 1;
      this.#press = { part: this.#part, x: rootx, y: rooty, time, count };
      this.#isHeld = true;
      return;
    }
    const isDrag = name === 'MotionNotify' && !isNear && press?.part;
    if (!press || !this.#isHeld || !(isDrag || name === 'ButtonRelease')) return;
    this.#isHeld = false;
    if (isDrag) this.#drag(press, isDrag);
    else this.click({ x, y }, press.count);
    this.#place();
  }
  #drag({ x, y }: Point, part: DragPart) {
    this.connection.x.UngrabPointer(0);
    const data = [x, y, DIRECTIONS[part], LEFT_BUTTON, FROM_PAGER];
    this.connection.tellManager(this.window, '_NET_WM_MOVERESIZE', data);
  }
}

import type { Bounds, Desktop, DesktopWindow, Screen } from '../../../desktop/types';

/** The width of the assistant's panel inside the main window. */
const PANEL_WIDTH = 368;
const MAIN_MINIMUM = { width: 960, height: 600 };
const MAIN_DEFAULT_WIDTH = 1240;

/** The width of the assistant's own window, to the left of the main window. */
const SIDE_WIDTH = 360;
const SIDE_GAP = 5;

export const besideMainWindow = ({ x, y, height }: Bounds): Bounds => ({
  x: x - SIDE_WIDTH - SIDE_GAP,
  y,
  width: SIDE_WIDTH,
  height,
});

/**
 * Answers the place for the assistant's window. Moves the main window to the right when there isn't enough room beside
 * it.
 */
export function makeRoomForAssistant(main: DesktopWindow): Bounds {
  if (main.isMaximized) main.unmaximize();
  const place = besideMainWindow(main.bounds);
  if (place.x >= 0) return place;
  main.setBounds({ x: main.bounds.x - place.x });
  return { ...place, x: 0 };
}

/** What a window can fill: its monitor, and of the primary one what the desktop's own panels leave free. */
function areaAround({ x, y, width }: Bounds, { monitors, workArea }: Screen) {
  const middle = x + width / 2;
  const has = (area: Bounds) =>
    middle >= area.x && middle < area.x + area.width && y >= area.y && y < area.y + area.height;
  return monitors.slice(1).find(has) ?? workArea;
}

/**
 * The main window's bounds with the panel open. It grows to the right; without room there it also moves to the left,
 * and is at most as wide as its screen: the panel takes the rest from what it shows.
 */
function boundsWithPanel({ x, y, width, height }: Bounds, area: Bounds): Bounds {
  const wide = Math.floor(width + PANEL_WIDTH);
  const end = area.x + area.width;
  const right = end - (x + width);
  if (right >= PANEL_WIDTH) return { x, y, width: wide, height };
  if (area.width - width >= PANEL_WIDTH) return { x: Math.floor(x - (PANEL_WIDTH - right)), y, width: wide, height };
  const room = Math.floor(area.width * 0.98);
  if (room >= MAIN_DEFAULT_WIDTH + PANEL_WIDTH || room <= width) return { x, y, width, height };
  return { x: Math.min(x, end - room), y, width: room, height }; // so that the window's buttons can be reached
}

/** Widens the main window for the assistant's panel, and narrows it again afterwards. */
export class AssistantPanel {
  #isOpen = false;
  #isWidened = false;
  /** By how much the main window was widened. */
  givenWidth = 0;

  constructor(private readonly desktop: Pick<Desktop, 'screen'>) {}

  open(main: DesktopWindow) {
    this.#isOpen = true;
    this.fit(main);
  }
  close(main: DesktopWindow) {
    this.#isOpen = false;
    this.fit(main);
  }

  /** Gives the room or takes it back. A window that fills the screen keeps its size, and follows once it is smaller. */
  fit(main: DesktopWindow) {
    // After a reload of the page the window is still wide.
    if (main.isMaximized || main.isFullScreen || this.#isWidened === this.#isOpen) return;
    this.#isWidened = this.#isOpen;
    const { width } = main.bounds;
    const { width: least, height: lowest } = MAIN_MINIMUM;
    if (this.#isOpen) {
      const bounds = boundsWithPanel(main.bounds, areaAround(main.bounds, this.desktop.screen));
      this.givenWidth = bounds.width - width;
      main.setBounds(bounds);
      // Not sooner: some window managers leave a window as large as the screen when its own size has become too small.
      main.setMinimumSize(Math.min(least + PANEL_WIDTH, bounds.width), lowest);
    } else {
      main.setMinimumSize(least, lowest);
      const given = this.givenWidth;
      this.givenWidth = 0;
      main.setBounds({ width: width - given });
    }
  }
}

import type { Bounds, DesktopWindow } from '../../../desktop/types';

/** Of the assistant's panel inside the main window. */
const PANEL_WIDTH = 368;
const MAIN_MINIMUM = { width: 960, height: 600 };
const MAIN_DEFAULT_WIDTH = 1240;

/** Of the assistant's own window to the left of the main window. */
const SIDE_WIDTH = 360;
const SIDE_GAP = 5;

export const besideMainWindow = ({ x, y, height }: Bounds): Bounds => ({
  x: x - SIDE_WIDTH - SIDE_GAP,
  y,
  width: SIDE_WIDTH,
  height,
});

/** Answers the side window's place; the main window moves to the right where the screen's edge is in the way. */
export function makeRoomForAssistant(main: DesktopWindow): Bounds {
  if (main.isMaximized) main.unmaximize();
  const place = besideMainWindow(main.bounds);
  if (place.x >= 0) return place;
  main.setBounds({ x: main.bounds.x - place.x });
  return { ...place, x: 0 };
}

/** The main window's bounds with the panel in it: wider to the right, else moved left, else as wide as the screen lets it. */
export function boundsWithPanel({ x, y, width, height }: Bounds, screenWidth: number): Bounds {
  const wide = Math.floor(width + PANEL_WIDTH);
  const right = screenWidth - (x + width);
  if (right >= PANEL_WIDTH) return { x, y, width: wide, height };
  if (x + right >= PANEL_WIDTH) return { x: Math.floor(x - (PANEL_WIDTH - right)), y, width: wide, height };
  const room = Math.floor(screenWidth * 0.98);
  if (room < MAIN_MINIMUM.width + PANEL_WIDTH) return { x: 0, y, width: wide, height };
  if (room >= MAIN_DEFAULT_WIDTH + PANEL_WIDTH) return { x, y, width, height };
  return { x: Math.min(x, screenWidth - room), y, width: room, height }; // its buttons stay in reach
}

/** Makes room in the main window for the assistant's panel, and takes back what it gave. */
export class AssistantPanel {
  /** By how much the main window is wider for the panel's sake. */
  givenWidth = 0;

  open(main: DesktopWindow, screenWidth: number) {
    // A page that was loaded anew finds the room still there.
    if (this.givenWidth) return;
    const bounds = boundsWithPanel(main.bounds, screenWidth);
    this.givenWidth = bounds.width - main.bounds.width;
    main.setBounds(bounds);
    main.setMinimumSize(MAIN_MINIMUM.width + PANEL_WIDTH, MAIN_MINIMUM.height);
  }

  close(main: DesktopWindow) {
    const width = main.bounds.width - this.givenWidth;
    this.givenWidth = 0;
    main.setMinimumSize(MAIN_MINIMUM.width, MAIN_MINIMUM.height);
    main.setBounds({ width });
  }
}

export interface Point {
  x: number;
  y: number;
}
export interface Region extends Point {
  w: number;
  h: number;
}
interface Screen {
  width: number;
  height: number;
}

/** The region between two points, whichever comes first. */
export const between = (a: Point, b: Point): Region => ({
  x: Math.min(a.x, b.x),
  y: Math.min(a.y, b.y),
  w: Math.abs(a.x - b.x),
  h: Math.abs(a.y - b.y),
});

export const holds = ({ x, y, w, h }: Region, point: Point) =>
  point.x > x && point.x < x + w && point.y > y && point.y < y + h;

/** A shorter way is a click. */
export const isDrag = (from: Point, to: Point) => Math.abs(to.x - from.x) > 10 || Math.abs(to.y - from.y) > 10;

const within = (value: number, most: number) => Math.max(0, Math.min(value, most));

/** Moved by a way, and never off the screen. */
export const move = (region: Region, by: Point, { width, height }: Screen): Region => ({
  ...region,
  x: within(region.x + by.x, width - region.w),
  y: within(region.y + by.y, height - region.h),
});

/** Moves the left (0) or right (1) and the upper (0) or lower (1) edge of a region. */
interface Handle {
  x?: 0 | 1;
  y?: 0 | 1;
  cursor: string;
}
export const handles: readonly Handle[] = [
  { x: 0, y: 0, cursor: 'nwse-resize' },
  { y: 0, cursor: 'ns-resize' },
  { x: 1, y: 0, cursor: 'nesw-resize' },
  { x: 0, cursor: 'ew-resize' },
  { x: 1, cursor: 'ew-resize' },
  { x: 0, y: 1, cursor: 'nesw-resize' },
  { y: 1, cursor: 'ns-resize' },
  { x: 1, y: 1, cursor: 'nwse-resize' },
];

/** With a handle's edges moved; one that passes the opposite edge takes its place. */
export function resize({ x, y, w, h }: Region, handle: Handle, by: Point): Region {
  const edge = (side: 0 | 1, moved: 0 | 1 | undefined, way: number) => (side === moved ? way : 0);
  return between(
    { x: x + edge(0, handle.x, by.x), y: y + edge(0, handle.y, by.y) },
    { x: x + w + edge(1, handle.x, by.x), y: y + h + edge(1, handle.y, by.y) },
  );
}

/** Where the region's size is told: above it, or inside where there is no room. */
export const labelPlace = ({ x, y }: Region) => ({ left: x, top: y > 35 ? y - 30 : y + 10 });

/** Where the tools stand: below the region, or above its lower edge's end of the screen. */
export function toolsPlace({ x, y, w, h }: Region, { width, height }: Screen) {
  const isLow = y + h > height - 40;
  const top = isLow ? (y < 40 ? 5 : y - 40) : y + h + 10;
  return x + w < 220 ? { top, left: x } : { top, right: width - x - w };
}

/** Breaks a text into lines, each closed once it is as wide as the mark. */
export function breakText(text: string, width: number, measure: (text: string) => number) {
  const lines = [''];
  for (const character of text) {
    if (character === '\n' || measure(lines.at(-1) ?? '') >= width) lines.push('');
    if (character !== '\n') lines[lines.length - 1] += character;
  }
  return lines;
}

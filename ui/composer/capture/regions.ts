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

/** The region between two opposite corners, in any order. */
export const between = (a: Point, b: Point): Region => ({
  x: Math.min(a.x, b.x),
  y: Math.min(a.y, b.y),
  w: Math.abs(a.x - b.x),
  h: Math.abs(a.y - b.y),
});

export const holds = ({ x, y, w, h }: Region, point: Point) =>
  point.x > x && point.x < x + w && point.y > y && point.y < y + h;

/** Shorter movements count as a click. */
export const isDrag = (from: Point, to: Point) => Math.abs(to.x - from.x) > 10 || Math.abs(to.y - from.y) > 10;

const within = (value: number, most: number) => Math.max(0, Math.min(value, most));

/** The region moved by a distance, but not off the screen. */
export const move = (region: Region, by: Point, { width, height }: Screen): Region => ({
  ...region,
  x: within(region.x + by.x, width - region.w),
  y: within(region.y + by.y, height - region.h),
});

/** Which edges of a region a handle moves: the left (0) or right (1), and the upper (0) or lower (1). */
export interface Handle {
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

/** The region with the handle's edges moved. An edge that is moved past the opposite one changes places with it. */
export function resize({ x, y, w, h }: Region, handle: Handle, by: Point): Region {
  const edge = (side: 0 | 1, moved: 0 | 1 | undefined, way: number) => (side === moved ? way : 0);
  return between(
    { x: x + edge(0, handle.x, by.x), y: y + edge(0, handle.y, by.y) },
    { x: x + w + edge(1, handle.x, by.x), y: y + h + edge(1, handle.y, by.y) },
  );
}

/** The place for the region's size: above the region, or inside it if there is no room. */
export const labelPlace = ({ x, y }: Region) => ({ left: x, top: y > 35 ? y - 30 : y + 10 });

/** The place for the tools: below the region or, if there is no room, above its lower edge. */
export function toolsPlace({ x, y, w, h }: Region, { width, height }: Screen) {
  const isLow = y + h > height - 40;
  const top = isLow ? (y < 40 ? 5 : y - 40) : y + h + 10;
  return x + w < 220 ? { top, left: x } : { top, right: width - x - w };
}

const LEAST_TEXT = { w: 120, h: 48 };

/** The area for a text that begins where somebody has clicked, as wide as the region has room. */
export function textPlace(point: Point, { x, y, w, h }: Region): Region {
  const left = Math.max(x, Math.min(point.x, x + w - LEAST_TEXT.w));
  const top = Math.max(y, Math.min(point.y - LEAST_TEXT.h / 4, y + h - LEAST_TEXT.h));
  return { x: left, y: top, w: x + w - left, h: LEAST_TEXT.h };
}

/** Breaks a text into lines that are as wide as the area. */
export function breakText(text: string, width: number, measure: (text: string) => number) {
  const lines = [''];
  for (const character of text) {
    if (character === '\n' || measure(lines.at(-1) ?? '') >= width) lines.push('');
    if (character !== '\n') lines[lines.length - 1] += character;
  }
  return lines;
}

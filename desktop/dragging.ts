import type { DragPart } from './page/end';
import type { Bounds } from './types';

export interface Point {
  x: number;
  y: number;
}

/** Where a window is once its title strip, an edge or a corner has been dragged `by` so far. */
export function draggedBounds(from: Bounds, part: DragPart, by: Point, minimum: [width: number, height: number]) {
  if (part === 'title') return { ...from, x: from.x + by.x, y: from.y + by.y };
  const [isLeft, isTop] = [part.includes('w'), part.includes('n')];
  const wider = isLeft ? -by.x : part.includes('e') ? by.x : 0;
  const higher = isTop ? -by.y : part.includes('s') ? by.y : 0;
  const width = Math.max(minimum[0], 1, from.width + wider);
  const height = Math.max(minimum[1], 1, from.height + higher);
  // The opposite edge stays where it is.
  const x = isLeft ? from.x + from.width - width : from.x;
  const y = isTop ? from.y + from.height - height : from.y;
  return { x, y, width, height };
}

/** Where a maximised window comes loose: its title strip stays under the pointer. */
export const loosenedBounds = (filled: Bounds, normal: Bounds, pointer: Point) => ({
  ...normal,
  x: Math.round(pointer.x - ((pointer.x - filled.x) / filled.width) * normal.width),
  y: filled.y,
});

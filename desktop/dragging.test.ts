import { expect, test } from 'vitest';
import { draggedBounds, loosenedBounds } from './dragging';

const from = { x: 100, y: 100, width: 500, height: 400 };

test.each([
  ['title', { x: -10, y: 20 }, { x: 90, y: 120, width: 500, height: 400 }],
  ['e', { x: 50, y: 50 }, { x: 100, y: 100, width: 550, height: 400 }],
  ['sw', { x: 50, y: 50 }, { x: 150, y: 100, width: 450, height: 450 }],
  ['nw', { x: 900, y: 900 }, { x: 300, y: 300, width: 300, height: 200 }],
  ['se', { x: -900, y: -900 }, { x: 100, y: 100, width: 300, height: 200 }],
] as const)('%s by %j leaves the other edges alone and keeps the smallest size', (part, by, bounds) =>
  expect(draggedBounds(from, part, by, [300, 200])).toEqual(bounds),
);

test('a maximised window comes loose under the pointer', () => {
  const filled = { x: 0, y: 0, width: 1000, height: 800 };
  expect(loosenedBounds(filled, from, { x: 900, y: 10 })).toEqual({ x: 450, y: 0, width: 500, height: 400 });
});

import { expect, test } from 'vitest';
import { dragTo } from './useBarWidth';

const slim = { showSlimBar: true, width: 72, minWidth: 72 };

test.each([
  ['too little', [100, 112], 72],
  ['out of the slim bar, which widens at once', [113], 180],
  ['on, which moves it only once the pointer has caught up', [113, 150, 179], 180],
  ['on beyond that', [113, 200], 200],
  ['further than it can go', [113, 400], 220],
  ['back to the least width of a full bar', [113, 200, 144], 144],
  ['past that: it becomes slim, and stays so on the way on', [113, 200, 143, 144 - 2, 130, 131, 120], 72],
  ['too far and back', [113, 200, 143, 150], 150],
  ['back before the pointer has caught up', [113, 120, 112], 72],
])('the edge is drawn %s', (_, path, width) =>
  expect(path.reduce((state, x) => dragTo(x, state), slim).width).toBe(width),
);

import { expect, test } from 'vitest';
import { sizeOf } from './sizeOf';

const long = 'x'.repeat(1e6);
const circle: Record<string, unknown> = { long };
circle.self = circle;

test.each<[string, unknown]>([
  ['a text', long],
  ['lists in lists', [[[long]]]],
  ['bytes', { view: new Uint8Array(1e6) }],
  ['a map', new Map([['a', new Set([long.slice(5e5)])]])],
  ['a circle', circle],
])('the size of a state counts all that is in it: %s', (_, state) => {
  expect(Math.abs(sizeOf(state) / 1e6 - 1)).toBeLessThan(0.01);
});

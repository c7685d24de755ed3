/*
 * Checks both index searches on fixed boxes, with 7 as the earlier index so that a fallback is
 * recognisable.
 */
import { expect, test } from 'vitest';
import { lastReachable, sectionAt } from './useScrollSpy';

const BAR = 40;
/** Three sections below 200 pixels of other content. */
const sections = [
  { top: 200, height: 300 },
  { top: 500, height: 100 },
  { top: 600, height: 150 },
];

// At 458 the bar ends at 498, still in section 0; at 460 it ends at 500, where section 1 begins.
test.each([
  [0, 0],
  [190, 0],
  [458, 0],
  [460, 1],
  [561, 2],
  [900, 7], // below the last section nothing changes
])('scrolled by %i, section %i is read', (scrolled, section) => {
  expect(sectionAt(sections, scrolled, BAR, 7)).toBe(section);
});

test.each([
  [100, 2],
  [200, 1],
  [250, 1],
  [400, 0],
  [2000, 7],
])('in a view of %i, section %i is the last that reaches the top', (height, section) => {
  expect(lastReachable(sections, height, 7)).toBe(section);
});

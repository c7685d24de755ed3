/*
 * Checks the geometry with plain numbers, mostly for a region of 300 by 150 at (100, 200) on a
 * screen of 1000 by 800.
 */
import { expect, test } from 'vitest';
import { breakText, handles, isDrag, labelPlace, move, resize, toolsPlace } from './regions';

const screen = { width: 1000, height: 800 };
const region = { x: 100, y: 200, w: 300, h: 150 };

test('a region stays on the screen, and can be pulled through itself', () => {
  expect(move(region, { x: -500, y: 0 }, screen)).toEqual({ ...region, x: 0 });
  // The furthest place is 1000 - 300 = 700 and 800 - 150 = 650.
  expect(move(region, { x: 9999, y: 9999 }, screen)).toEqual({ ...region, x: 700, y: 650 });
  // Relies on the order of `handles`: these are the places 0, 1 and 4.
  const [topLeft, top, , , right] = handles;
  // The left edge goes from 100 to 500, past the right one at 400, so x is 400 and the width 100.
  expect(resize(region, topLeft, { x: 400, y: 250 })).toEqual({ x: 400, y: 350, w: 100, h: 100 });
  expect(resize(region, top, { x: 50, y: -20 })).toEqual({ x: 100, y: 180, w: 300, h: 170 });
  expect(resize(region, right, { x: 50, y: -20 })).toEqual({ ...region, w: 350 });
  expect([isDrag(region, { x: 110, y: 190 }), isDrag(region, { x: 111, y: 200 })]).toEqual([false, true]);
});

test('label and tools are in sight wherever the region lies', () => {
  expect([labelPlace(region), labelPlace({ ...region, y: 20 })]).toEqual([
    { left: 100, top: 170 },
    { left: 100, top: 30 },
  ]);
  expect(toolsPlace(region, screen)).toEqual({ top: 360, right: 600 });
  expect(toolsPlace({ ...region, w: 100 }, screen)).toEqual({ top: 360, left: 100 });
  // The lower edge at 790 is beyond 760, so the tools go to 640 - 40 = 600.
  expect(toolsPlace({ ...region, y: 640 }, screen)).toEqual({ top: 600, right: 600 });
  expect(toolsPlace({ x: 0, y: 0, w: 1000, h: 800 }, screen)).toEqual({ top: 5, right: 0 });
});

test('a long text breaks at the mark’s width', () => {
  expect(breakText('abcdefg\nh', 3, text => text.length)).toEqual(['abc', 'def', 'g', 'h']);
});

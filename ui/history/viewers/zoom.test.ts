import { expect, test } from 'vitest';
import { fitScale, fitted, pictureRotate, pictureScaleBig, pictureScaleSmall } from './zoom';

/** The results of repeated steps, until nothing changes any more. */
function series(step: (scale: number) => number, scale = 1): number[] {
  const next = step(scale);
  return next === scale ? [] : [next, ...series(step, next)];
}

test('steps of a tenth lead from the own size to both ends', () => {
  const [larger, smaller] = [series(pictureScaleBig), series(pictureScaleSmall)];
  expect(larger.slice(0, 5)).toEqual([1.1, 1.21, 1.33, 1.46, 1.61]);
  expect([larger.length, larger.at(-1)]).toEqual([29, 15]);
  expect(smaller.slice(0, 5)).toEqual([0.9, 0.81, 0.73, 0.66, 0.59]);
  expect([smaller.length, smaller.at(-1)]).toEqual([31, 0.01]);
});

test.each([
  [pictureScaleBig, 0.9, 1],
  [pictureScaleSmall, 1.1, 1],
  [pictureScaleBig, 0.1866, 0.2066],
  [pictureScaleSmall, 0.1866, 0.17],
])('%o of %d is %d', (step, from, to) => expect(step(from)).toBeCloseTo(to, 10));

test.each([
  [{ width: 4000, height: 3000 }, 0, 560 / 3000],
  [{ width: 100, height: 100 }, 0, 1],
  [{ width: 4000, height: 3000 }, -90, 560 / 4000],
  [{ width: 1000, height: 20_000 }, 0, 0.78],
  [{ width: 1000, height: 20_000 }, -90, 0.04],
])('%o turned by %d fits at %d', (picture, rotate, scale) =>
  expect(fitScale(picture, rotate, { width: 800, height: 560 })).toBe(scale),
);

test('four turns lead back', () => {
  const turns = [1, 2, 3, 4].reduce(views => [...views, pictureRotate(views.at(-1) ?? fitted)], [fitted]);
  expect(turns.map(({ rotate }) => rotate + 0)).toEqual([0, -90, -180, -270, 0]);
});

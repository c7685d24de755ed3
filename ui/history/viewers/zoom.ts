import type { Size } from '../../services/utils/pictureSizes';

/** How a picture is shown. */
export interface PictureView {
  /** 1 is the picture's own size; undefined while it is fitted into the window. */
  scale?: number;
  /** Degrees counter-clockwise: 0, -90, -180 or -270. */
  rotate: number;
}
export const fitted: PictureView = { rotate: 0 };

const LARGEST = 15;
const SMALLEST = 0.01;

/**
 * In percent. Rounded to six digits, because tiny errors of floating-point numbers would change how halves are rounded.
 */
const percentOf = (scale: number) => Math.round(scale * 1e8) / 1e6;

/** Stops a step at the picture's own size, instead of passing it. */
const stopAtOwnSize = (from: number, to: number) => (Math.round(10 * to) === 10 || (from - 1) * (to - 1) < 0 ? 1 : to);

/** Enlarges by about a tenth. */
export function pictureScaleBig(scale: number) {
  if (scale >= LARGEST) return scale;
  const percent = percentOf(scale);
  const step = Math.max(1, Math.round(percent / 10));
  return stopAtOwnSize(scale, Math.min(LARGEST, (percent + step) / 100));
}

/** Reduces by about a tenth, to a whole percent. */
export function pictureScaleSmall(scale: number) {
  if (scale <= SMALLEST) return scale;
  const percent = percentOf(scale);
  const step = Math.max(1, percent - Math.round(percent - Math.round(percent / 10)));
  return stopAtOwnSize(scale, Math.max(SMALLEST, percentOf((percent - step) / 100) / 100));
}

export const pictureRotate = ({ scale, rotate }: PictureView): PictureView => ({ scale, rotate: (rotate - 90) % 360 });

/** Width and height after rotating. */
export const turned = ({ width, height }: Size, rotate: number): Size =>
  rotate % 180 ? { width: height, height: width } : { width, height };

/**
 * A picture that is this many times higher than wide is taken for a long text, which couldn't be read if all of it was
 * fitted into the window.
 */
const LONG = 3;
/** The width of the scroll bar beside a long picture. */
const BAR = 20;

/** The scale that fits a picture into the window. A long one is fitted to the width, a small one isn't enlarged. */
export function fitScale(picture: Size, rotate: number, area: Size) {
  const { width, height } = turned(picture, rotate);
  if (height > LONG * width) return Math.min(1, (area.width - BAR) / width);
  return Math.min(1, area.width / width, area.height / height);
}

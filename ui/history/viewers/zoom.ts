import type { Size } from '../../services/utils/pictureSizes';

/** How a picture lies in its window. */
export interface PictureView {
  /** 1 is the picture's own size; nothing while it is fitted into the window. */
  scale?: number;
  /** Degrees, against the clock: 0, -90, -180 or -270. */
  rotate: number;
}
export const fitted: PictureView = { rotate: 0 };

const LARGEST = 15;
const SMALLEST = 0.01;

/** Percent, without what floating point adds behind the sixth digit: it would spoil the rounding of halves. */
const percentOf = (scale: number) => Math.round(scale * 1e8) / 1e6;

/** A step never leaps over the picture's own size. */
const stopAtOwnSize = (from: number, to: number) => (Math.round(10 * to) === 10 || (from - 1) * (to - 1) < 0 ? 1 : to);

/** About a tenth more. */
export function pictureScaleBig(scale: number) {
  if (scale >= LARGEST) return scale;
  const percent = percentOf(scale);
  const step = Math.max(1, Math.round(percent / 10));
  return stopAtOwnSize(scale, Math.min(LARGEST, (percent + step) / 100));
}

/** About a tenth less, to a whole percent. */
export function pictureScaleSmall(scale: number) {
  if (scale <= SMALLEST) return scale;
  const percent = percentOf(scale);
  const step = Math.max(1, percent - Math.round(percent - Math.round(percent / 10)));
  return stopAtOwnSize(scale, Math.max(SMALLEST, percentOf((percent - step) / 100) / 100));
}

export const pictureRotate = ({ scale, rotate }: PictureView): PictureView => ({ scale, rotate: (rotate - 90) % 360 });

/** The sides as they lie after turning. */
export const turned = ({ width, height }: Size, rotate: number): Size =>
  rotate % 180 ? { width: height, height: width } : { width, height };

/** A picture this much higher than wide holds a long text: whole it couldn't be read. */
const LONG = 3;
/** Beside a long picture there is a scroll bar. */
const BAR = 20;

/** The scale at which a picture shows whole, a long one in its full width; a small one isn't enlarged. */
export function fitScale(picture: Size, rotate: number, area: Size) {
  const { width, height } = turned(picture, rotate);
  if (height > LONG * width) return Math.min(1, (area.width - BAR) / width);
  return Math.min(1, area.width / width, area.height / height);
}

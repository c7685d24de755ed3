import { icon } from './icon';
import { circles, frame } from './shapes';

export const PreviousImageIcon = icon(20, { 1: 'M17 10H3M8 6l-5 4 5 4' });
export const NextImageIcon = icon(20, { 1: 'M3 10h14M12 6l5 4-5 4' });

const lens = `${circles(6.5, [9, 9])}M13.6 13.6l3.9 3.9M6 9h6`;
export const ZoomInIcon = icon(20, { 1: `${lens}M9 6v6` });
export const ZoomOutIcon = icon(20, { 1: lens });
/** A frame with "1:1" in it. */
export const OriginalSizeIcon = icon(
  20,
  { 1: `${frame(2.5, 2.5, 15, 15, 2)}M6.5 7v6M13.5 7v6` },
  circles(0.75, [10, 8.4], [10, 11.6]),
);
export const RotateIcon = icon(20, {
  1: `${frame(2.5, 7.5, 10, 10, 2)}M17.5 11.5a8 8 0 0 0-8-8M12 1L9.5 3.5 12 6`,
});
export const DownloadIcon = icon(20, { 1: 'M10 2.5V14M5 9l5 5 5-5M2.5 17h15' });

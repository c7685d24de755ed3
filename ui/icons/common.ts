import { icon } from './icon';
import { circles, frame } from './shapes';

export const ArrowRightIcon = icon(16, { 1.1: 'M5.8 3.4l4.6 4.6-4.6 4.6' });
export const BackIcon = icon(20, { 1.4: 'M13.5 4l-7 6 7 6' });
export const DropdownExpandIcon = icon(12, { 1: 'M2 4l4 4 4-4' });
export const DropdownCollapseIcon = icon(12, { 1: 'M2 8l4-4 4 4' });

export const CloseWindowIcon = icon(20, { 1.4: 'M4 4l12 12M16 4L4 16' });
/** A disc with a cross cut out of it. */
export const DeleteIcon = icon(
  16,
  {},
  `${circles(7, [8, 8])}M8 8.71l2.15 2.14a.5.5 0 0 0 .7-.7L8.71 8l2.14-2.15a.5.5 0 0 0-.7-.7L8 7.29 5.85 5.15a.5.5 0 0 0-.7.7L7.29 8l-2.14 2.15a.5.5 0 0 0 .7.7z`,
);

export const SearchIcon = icon(16, { 1.2: `${circles(5.4, [7, 7])}M10.9 10.9l3.3 3.3` });
export const CopyIcon = icon(20, {
  1: `${frame(2.5, 2.5, 11.5, 11.5, 2)}M14 6h1.5a2 2 0 0 1 2 2v7.5a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2V14`,
});

export const MailIcon = icon(16, { 1: `${frame(1.5, 2.5, 13, 11, 2)}M3.4 5.6L8 8.3l4.6-2.7` });
export const PhoneIcon = icon(16, {
  1: 'M5.2 1.8l1.5 2.7c.3.5.2 1-.2 1.4l-1 1c.8 1.6 2 2.8 3.6 3.6l1-1.1c.4-.4.9-.5 1.4-.2l2.5 1.5c.5.3.6.8.5 1.3-.5 1.5-1.5 2.5-2.9 2.5C6.3 14.5 1.6 9.7 1.6 4.4c0-1.4.9-2.4 2.3-2.9.5-.2 1 0 1.3.3z',
});
/** A desk telephone. */
export const LandlineIcon = icon(16, {
  1: 'M1.5 6.2C1.5 3.7 4.4 2 8 2s6.5 1.7 6.5 4.2v1a.8.8 0 0 1-.8.8h-2.3l2 4.7a.95.95 0 0 1-.9 1.3h-9a.95.95 0 0 1-.9-1.3L4.6 8H2.3a.8.8 0 0 1-.8-.8zM4.6 8V6.9a1 1 0 0 1 1-1h4.8a1 1 0 0 1 1 1V8',
});

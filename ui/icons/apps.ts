import { icon } from './icon';
import { circles, frame } from './shapes';

export const CloseAppIcon = icon(20, { 1.5: 'M4 4l12 12M16 4L4 16' });
export const CloseTabIcon = icon(12, { 1: 'M2.5 2.5l7 7M9.5 2.5l-7 7' });
export const HomeIcon = icon(20, {
  1.3: 'M9.2 3.5c.5-.4 1.1-.4 1.6 0l5.4 4.4c.4.35.65.8.65 1.4v5.6a1.6 1.6 0 0 1-1.6 1.6H4.75a1.6 1.6 0 0 1-1.6-1.6V9.3c0-.6.25-1.05.65-1.4z',
  1.4: 'M10 16.5V12',
});
export const MoreActionsIcon = icon(20, {}, circles(1.5, [3, 10], [10, 10], [17, 10]));
export const RefreshIcon = icon(20, { 1.4: 'M17 10a7 7 0 1 1-2.05-4.95M14.95 2.05v3h-3' });
export const MinimizeIcon = icon(16, { 1: 'M1 5h4V1M11 1v4h4M15 11h-4v4M5 15v-4H1' });
/** A grid of apps whose fourth place is pointed at. */
export const AddToCommonAppsIcon = icon(16, {
  1: `${[
    [1.25, 1.25],
    [9.25, 1.25],
    [1.25, 9.25],
  ]
    .map(([x = 0, y = 0]) => frame(x, y, 5.5, 5.5, 1.3))
    .join('')}M14.5 14.5l-5-5M9.5 12.5v-3h3`,
});
export const CopyLinkIcon = icon(16, {
  1: `${frame(1.5, 1.5, 13, 13, 2)}M6.2 7.75l-.96.96a1.45 1.45 0 0 0 2.05 2.05l.96-.96M9.8 8.25l.96-.96a1.45 1.45 0 0 0-2.05-2.05l-.96.96M7.08 8.92l1.84-1.84`,
});

export const WebBackIcon = icon(16, { 1: 'M10.6 2.5l-6 5.5 6 5.5' });
export const WebForwardIcon = icon(16, { 1: 'M5.4 2.5l6 5.5-6 5.5' });
export const WebRefreshIcon = icon(16, { 1: 'M14.5 8a6.5 6.5 0 1 1-1.9-4.6M12.6.9v2.5h-2.5' });
export const WebCopyLinkIcon = CopyLinkIcon;
/** An arrow that leaves its box. */
export const OpenOutsideIcon = icon(16, {
  1: 'M9.5 2.5h4v4M13.5 2.5L7.5 8.5M6.5 3.5h-3a1 1 0 0 0-1 1v8a1 1 0 0 0 1 1h8a1 1 0 0 0 1-1v-3',
});

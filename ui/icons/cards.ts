import { icon } from './icon';
import { circles, ellipse, frame } from './shapes';

/** Filling in a report. */
export const CreateDailyCommandIcon = icon(16, {
  1: 'M11.5 5.8V3.2a1.7 1.7 0 0 0-1.7-1.7H3.2a1.7 1.7 0 0 0-1.7 1.7v9.6a1.7 1.7 0 0 0 1.7 1.7h2.8M8 14.2l.5-2.3 4.7-4.7a1 1 0 0 1 1.4 0l.4.4a1 1 0 0 1 0 1.4l-4.7 4.7zM4 4.5h5M4 7.5h3.8M4 10.5h2.4',
});
export const DailyReportIcon = icon(
  15,
  {
    1: 'M11 5.8V2.7A1.7 1.7 0 0 0 9.3 1H2.2A1.7 1.7 0 0 0 .5 2.7v10.6A1.7 1.7 0 0 0 2.2 15h3.3M7.5 14.5l.5-2.3 4.4-4.7a1 1 0 0 1 1.4 0l.3.4a1 1 0 0 1 0 1.4l-4.3 4.7zM3.1 4.6h5.2M3.1 7.4H7M3.1 10.2h2.6',
  },
  undefined,
  16,
);
export const CalendarIcon = icon(16, {
  1: `${frame(1.5, 2.5, 13, 12, 2)}M4.5 1v3M11.5 1v3M4.8 8.5h6.4M4.8 11.5h3.6`,
});
export const ReportDateIcon = CalendarIcon;

/** A list of things to do. */
export const SuperviseTaskIcon = icon(16, {
  1: `${frame(0.5, 0.5, 15, 15, 2.5)}M3.2 5.2l1.3 1.3 2.2-2.4M8.8 5.5h4M8.8 10.5h4${circles(1.3, [4.8, 10.5])}`,
});
export const CreateSuperviseCommandIcon = icon(16, {
  0.8: `${frame(1.15, 1.15, 13.7, 13.7, 2.2)}M3.7 5.4l1.1 1.1 2-2.2M8.7 5.5h3.6M8.7 10.6h3.6${circles(1.2, [5.1, 10.6])}`,
});
export const ExecutorIcon = icon(16, {
  1: `${circles(2.7, [8, 4.7])}M2.5 14v-.7c0-2.4 2.3-3.8 5.5-3.8s5.5 1.4 5.5 3.8v.7z`,
});
/** A table of reports. */
export const TaskContentIcon = icon(16, {
  1: 'M11.5 13.2V3A1.5 1.5 0 0 0 10 1.5H3A1.5 1.5 0 0 0 1.5 3v10A1.5 1.5 0 0 0 3 14.5h9.8a1.3 1.3 0 0 0 1.3-1.3V8.5a1 1 0 0 0-1-1h-1.6M11.5 13.2a1.3 1.3 0 0 0 1.3 1.3M4 4.5h5M4 6.5h5M4 8.5h3',
});
/** Question and answer. */
export const KnowledgeCommandIcon = icon(
  16,
  {
    1: 'M5 9.3H4.3L2.4 10.8V9.3A1.7 1.7 0 0 1 .7 7.6V2.4A1.7 1.7 0 0 1 2.4.7h5.7a1.7 1.7 0 0 1 1.7 1.7v2M8.2 6.4h5.4a1.7 1.7 0 0 1 1.7 1.7v4.3a1.7 1.7 0 0 1-1.7 1.7v1.3l-1.9-1.3H8.2a1.7 1.7 0 0 1-1.7-1.7V8.1a1.7 1.7 0 0 1 1.7-1.7z',
    0.9: `${ellipse(4.6, 4.5, 1.5, 1.7)}M5 5.3l1.2 1.4M9.2 12.2l1.7-3.9 1.7 3.9M9.9 10.9h2`,
  },
  'M13.2.5q.3 1.9 2.2 2.2-1.9.3-2.2 2.2-.3-1.9-2.2-2.2 1.9-.3 2.2-2.2zM3.3 11.9q.2 1.4 1.6 1.6-1.4.2-1.6 1.6-.2-1.4-1.6-1.6 1.4-.2 1.6-1.6z',
);
/** A struck-out eye: others don't see it. */
export const OnlyYouIcon = icon(12, {
  1: `M.5 6c1.3-2.5 3.3-3.8 5.5-3.8S10.2 3.5 11.5 6C10.2 8.5 8.2 9.8 6 9.8S1.8 8.5.5 6z${circles(1.5, [6, 6])}M10.2 1.4L1.8 10.6`,
});

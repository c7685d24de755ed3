import type { DetailCardProps } from './ExtendedCard';

/** Not built yet: it says what will stand here. */
export const DailyReportCard = ({ detail }: DetailCardProps) => (
  <span>[A daily report] {String(detail.title ?? '')}</span>
);

import type { DetailCardProps } from './ExtendedCard';

/** Not built yet: it says what will stand here. */
export const ApprovalCard = ({ detail }: DetailCardProps) => <span>[An approval] {String(detail.title ?? '')}</span>;

import type { DetailCardProps } from './ExtendedCard';

/** Not built yet: it says what will stand here. */
export const SuperviseTaskCard = ({ detail }: DetailCardProps) => (
  <span>[A supervised task] {String(detail.title ?? '')}</span>
);

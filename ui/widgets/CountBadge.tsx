import './CountBadge.css';

/** How many unread things wait behind something; nothing where none do. */
export const CountBadge = ({ count = 0, className = '' }: { count?: number; className?: string }) =>
  count > 0 && <span className={`count-badge ${className}`}>{count > 99 ? '99+' : count}</span>;

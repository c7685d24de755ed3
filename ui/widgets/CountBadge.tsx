import './CountBadge.css';
import { useOwnText } from './texts';

/** Shows how many unread things there are, and nothing if there are none. */
export function CountBadge({ count = 0, className = '' }: { count?: number; className?: string }) {
  const ownText = useOwnText();
  if (count <= 0) return null;
  const shown = count > 99 ? '99+' : String(count);
  return (
    <span className={`count-badge ${className}`} role="img" aria-label={ownText('unread', { count: shown })}>
      {shown}
    </span>
  );
}

import './CountBadge.css';
import { useOwnText } from './texts';

/** How many unread things wait behind something; nothing where none do. */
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

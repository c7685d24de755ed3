import type { ComponentProps, ReactNode } from 'react';
import { CountBadge } from '../widgets/CountBadge';
import './BarButton.css';

interface BarButtonProps extends ComponentProps<'button'> {
  label: string;
  picture: ReactNode;
  /** How many unread or running things there are behind the button. */
  count?: number;
}

/** One entry of the bar at the window's left edge. A label that is hidden or cut off is shown as a tooltip. */
export const BarButton = ({ label, picture, count, ...button }: BarButtonProps) => (
  <button
    type="button"
    className="nav-tab"
    onPointerEnter={({ currentTarget }) => {
      const { scrollWidth = 0, clientWidth = 0 } = currentTarget.querySelector('.nav-tab-title') ?? {};
      currentTarget.title = !clientWidth || scrollWidth > clientWidth ? label : '';
    }}
    {...button}
  >
    {picture}
    <span className="nav-tab-title">{label}</span>
    <CountBadge className="nav-tab-badge" count={count} />
  </button>
);

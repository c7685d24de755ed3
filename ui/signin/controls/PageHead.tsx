import type { ReactNode } from 'react';
import { ArrowRightIcon } from '../../icons';
import { useText } from '../../texts';
import './PageHead.css';

interface PageHeadProps {
  title?: string;
  onBack?: () => void;
  /** Something runs that the user can't walk away from. */
  isBusy?: boolean;
  /** What the page is about, under its title. */
  children?: ReactNode;
}

/** The way back and the title of a page. */
export function PageHead({ title, onBack, isBusy, children }: PageHeadProps) {
  const text = useText();
  return (
    <header className="login-head">
      {onBack && (
        <button
          type="button"
          className="icon-button login-back"
          aria-label={text('navBack')}
          disabled={isBusy}
          onClick={onBack}
        >
          <ArrowRightIcon width={20} height={20} color="--Ic04" />
        </button>
      )}
      {title && <h1>{title}</h1>}
      {children && <p>{children}</p>}
    </header>
  );
}

import type { ReactNode } from 'react';
import { ArrowRightIcon } from '../../icons';
import { useText } from '../../texts';
import './PageHead.css';

interface PageHeadProps {
  title?: string;
  onBack?: () => void;
  /** Something is running that the user can't leave. */
  isBusy?: boolean;
  /** An explanation below the title. */
  children?: ReactNode;
}

/** The back button and the title of a page. */
export function PageHead({ title, onBack, isBusy, children }: PageHeadProps) {
  const text = useText();
  return (
    <header className="login-head">
      {onBack && (
        <button
          type="button"
          className="icon-button login-back"
          aria-label={text('back')}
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

import type { ReactNode } from 'react';
import { skipEyes } from '../../widgets/skipEyes';

interface LoginFormProps {
  className?: string;
  /** Called by the button, and by Enter in a field unless the button is disabled. */
  onSubmit: () => void;
  children: ReactNode;
}

/** Fields and buttons of a page, one under the other. */
export const LoginForm = ({ className = '', onSubmit, children }: LoginFormProps) => (
  <form
    onKeyDown={skipEyes}
    className={`login-form ${className}`}
    noValidate
    onSubmit={event => {
      event.preventDefault();
      onSubmit();
    }}
  >
    {children}
  </form>
);

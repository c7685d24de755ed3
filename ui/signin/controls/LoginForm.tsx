import type { ReactNode } from 'react';

interface LoginFormProps {
  className?: string;
  /** Enter in a field does the same as the button, where that may be pressed. */
  onSubmit: () => void;
  children: ReactNode;
}

/** Fields and buttons of a page, one under the other. */
export const LoginForm = ({ className = '', onSubmit, children }: LoginFormProps) => (
  <form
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

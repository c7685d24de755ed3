import { type ReactNode, useEffect, useId, useRef } from 'react';
import type { Attempt } from '../useAttempt';
import './Field.css';

/** What marks a control of the kit as faulty. */
interface Marks {
  status?: 'error';
  'aria-invalid'?: boolean;
  'aria-describedby'?: string;
}

interface FieldProps {
  road: Pick<Attempt, 'fault' | 'unmark'>;
  name: string;
  children: (marks: Marks) => ReactNode;
}

/** A field with, below it, what the last attempt found wrong there; the keyboard goes on in it. */
export function Field({ road: { fault, unmark }, name, children }: FieldProps) {
  const id = useId();
  const box = useRef<HTMLDivElement>(null);
  const own = fault?.field === name ? fault : undefined;
  useEffect(() => {
    if (own) box.current?.querySelector<HTMLElement>('input, textarea')?.focus();
  }, [own]);
  return (
    <div ref={box} onChange={unmark}>
      {children(own ? { status: 'error', 'aria-invalid': true, 'aria-describedby': id } : {})}
      {own && (
        <p id={id} className="login-fault" role="alert">
          {own.message}
        </p>
      )}
    </div>
  );
}

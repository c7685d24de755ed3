import { type ReactNode, useId } from 'react';
import './MarkedField.css';

/** The properties that mark a control of the widget library as faulty. */
interface FieldMarks {
  status?: 'error';
  'aria-invalid'?: boolean;
  'aria-describedby'?: string;
}

interface MarkedFieldProps {
  /** What is wrong with the field; missing if nothing is. */
  fault?: string;
  children: (marks: FieldMarks) => ReactNode;
}

/** A field and, below it, what is wrong there. */
export function MarkedField({ fault, children }: MarkedFieldProps) {
  const id = useId();
  return (
    <>
      {children(fault ? { status: 'error', 'aria-invalid': true, 'aria-describedby': id } : {})}
      {fault && (
        <p id={id} className="field-fault" role="alert">
          {fault}
        </p>
      )}
    </>
  );
}

import type { ReactNode } from 'react';

interface RowProps {
  title?: string;
  /** A quiet line below the title. */
  note?: string;
  /** The control, at the row's end. */
  children?: ReactNode;
}

/** One setting: what it is, and its control. */
export const Row = ({ title, note, children }: RowProps) => (
  <div className="settings-row">
    <div>
      {title}
      {note && <p>{note}</p>}
    </div>
    {children}
  </div>
);

import type { ReactNode } from 'react';

interface RowProps {
  title?: string;
  /** A less prominent line below the title. */
  note?: string;
  /** The control at the end of the row. */
  children?: ReactNode;
}

/** A setting with its title and control. */
export const Row = ({ title, note, children }: RowProps) => (
  <div className="settings-row">
    <div>
      {title}
      {note && <p>{note}</p>}
    </div>
    {children}
  </div>
);

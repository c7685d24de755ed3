import type { ReactNode } from 'react';
import './WindowFrame.css';

/** A window with a title that moves it; the window's own buttons lie over its right end. */
export const WindowFrame = ({ title, tools, children }: { title: string; tools?: ReactNode; children: ReactNode }) => (
  <div className="history-window">
    <header data-title-strip>
      <h1 title={title}>{title}</h1>
      {tools}
    </header>
    <main>{children}</main>
  </div>
);

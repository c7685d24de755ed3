import type { ComponentProps } from 'react';

/** The buttons above a hosted page. Whoever clicks one goes on writing in the page. */
export const PageToolStrip = ({ className = '', ...header }: ComponentProps<'header'>) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: its buttons do what there is to do
  <header {...header} className={`tool-strip ${className}`} onMouseDown={event => event.preventDefault()} />
);

import type { PropsWithChildren } from 'react';

/** Stands where a screen will be, and says which. */
export const StandIn = ({ children }: PropsWithChildren) => (
  <div data-title-strip style={{ height: '100%', boxSizing: 'border-box', padding: 32 }}>
    {children}
  </div>
);

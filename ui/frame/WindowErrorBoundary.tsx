import { Dropdown } from 'antd';
import type { ReactNode } from 'react';
import { desktop } from '../../desktop/page';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { useOwnText } from './texts';

/** All that is left of a window whose view has failed: a right click loads the page again. */
function EmptyWindow() {
  const ownText = useOwnText();
  const items = [
    { key: 'reload', label: ownText('reload'), onClick: () => desktop.tell('reload-page') },
    { key: 'tools', label: ownText('tools'), onClick: () => desktop.tell('open-developer-tools') },
  ];
  return (
    <Dropdown trigger={['contextMenu']} menu={{ items }}>
      <div className="app-box" />
    </Dropdown>
  );
}

/** A hosted page would go on standing over the empty window. */
const hideFrames = () =>
  setTimeout(() => {
    for (const frame of document.querySelectorAll('iframe')) frame.style.display = 'none';
  }, 1000);

/** Keeps a view that failed from taking the window with it. */
export const WindowErrorBoundary = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary onError={hideFrames} fallback={<EmptyWindow />}>
    {children}
  </ErrorBoundary>
);

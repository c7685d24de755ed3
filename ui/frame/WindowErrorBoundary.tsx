import { Dropdown } from 'antd';
import type { ReactNode } from 'react';
import { desktop } from '../../desktop/page';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { useOwnText } from './texts';

/** Shown in place of a window's view that has failed: nothing but a context menu that can load the page again. */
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

/** Otherwise a hosted web page would stay visible in the empty window. */
const hideFrames = () =>
  setTimeout(() => {
    for (const frame of document.querySelectorAll('iframe')) frame.style.display = 'none';
  }, 1000);

/** Shows an empty window when its view fails. */
export const WindowErrorBoundary = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary onError={hideFrames} fallback={<EmptyWindow />}>
    {children}
  </ErrorBoundary>
);

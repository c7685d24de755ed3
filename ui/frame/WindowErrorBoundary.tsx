import type { ReactNode } from 'react';
import { desktop } from '../../desktop/page';
import { openMenu } from '../services/menu';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { useOwnText } from './texts';

/** Shown in place of a window's view that has failed: nothing but a context menu that can load the page again. */
function EmptyWindow() {
  const ownText = useOwnText();
  const items = [
    { text: ownText('reload'), run: () => desktop.tell('reloadPage') },
    { text: ownText('tools'), run: () => desktop.tell('openDeveloperTools') },
  ];
  // biome-ignore lint/a11y/noStaticElementInteractions: there is nothing else in the window
  return <div className="app-box" onContextMenu={({ nativeEvent }) => openMenu(nativeEvent, items)} />;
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

import { Dropdown } from 'antd';
import type { ReactNode } from 'react';
import { desktop } from '../../desktop/page';
import { ErrorBoundary } from '../widgets/ErrorBoundary';

const menu = {
  items: [
    { key: 'reload', label: '重新加载', onClick: () => desktop.tell('reload-page') },
    { key: 'tools', label: '打开调试工具', onClick: () => desktop.tell('open-developer-tools') },
  ],
};

/** A hosted page would go on standing over the empty window. */
const hideFrames = () =>
  setTimeout(() => {
    for (const frame of document.querySelectorAll('iframe')) frame.style.display = 'none';
  }, 1000);

/** Keeps a view that failed from taking the window with it; a right click on what is left loads the page again. */
export const WindowErrorBoundary = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary
    onError={hideFrames}
    fallback={
      <Dropdown trigger={['contextMenu']} menu={menu}>
        <div className="app-box" />
      </Dropdown>
    }
  >
    {children}
  </ErrorBoundary>
);

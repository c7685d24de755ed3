import { Dropdown } from 'antd';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { desktop } from '../../desktop/page';
import { ExceptionReporter } from '../services/exceptionReporter';
import { logger } from '../services/logger';

const menu = {
  items: [
    { key: 'reload', label: '重新加载', onClick: () => desktop.tell('reload-page') },
    { key: 'tools', label: '打开调试工具', onClick: () => desktop.tell('open-developer-tools') },
  ],
};

/** Keeps a view that failed from taking the window with it; a right click on what is left loads the page again. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasError: boolean }> {
  override state = { hasError: false };
  static getDerivedStateFromError = () => ({ hasError: true });

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    logger.error('render ErrorBoundary componentDidCatch**********', error, componentStack);
    ExceptionReporter.sendException({
      errorUrl: 'render ErrorBoundary componentDidCatch',
      errorInfo: { errorMsg: String(error), errorStack: (error as Partial<Error>)?.stack, errorInfo: componentStack },
    });
    // A hosted page would go on standing over the empty window.
    setTimeout(() => {
      for (const frame of document.querySelectorAll('iframe')) frame.style.display = 'none';
    }, 1000);
  }

  override render() {
    if (!this.state.hasError) return this.props.children;
    return (
      <Dropdown trigger={['contextMenu']} menu={menu}>
        <div className="app-box" />
      </Dropdown>
    );
  }
}

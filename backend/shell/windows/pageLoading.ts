import type { DesktopWindow } from '../../../desktop/types';

/** Reports each step of a page's loading, and its errors, by the names that the statistics server knows. */
export function followPage(window: DesktopWindow, report: (tag: string, fields?: Record<string, unknown>) => void) {
  window.on('page-loading', () => report('window-did-start-loading'));
  window.on('page-document-ready', () => report('window-dom-ready'));
  window.on('page-stopped-loading', () => report('window-did-stop-loading'));
  window.on('page-loaded', () => report('window-did-finish-load'));
  window.on('page-error', error => report('window-console-error', { error }));
  window.on('page-failed', ({ code: errCode, text: errDes, isCommitted }) =>
    report(isCommitted ? 'window-webContents-load-failed' : 'window-webContents-did-fail-provisional-load', {
      errCode,
      errDes,
    }),
  );
  window.on('page-gone', ({ reason, exitCode }) => report('render-process-gone', { reason, exitCode }));
}

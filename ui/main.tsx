import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { desktop } from '../desktop/page';
import type { AppTheme } from '../shared/records';
import { AppRoot, askForWindow } from './frame/AppRoot';
import { WindowControlBox } from './frame/WindowControlBox';
import { preloadView } from './frame/windowViews';
import { isMac } from './services/utils/keyboard';
import { LocaleProvider } from './texts';
import { applyTheme, restCaret } from './theme';

const asked = askForWindow();
// After the questions, since these files would hold up the answers.
void preloadView(location.search.slice(1));

applyTheme((localStorage.getItem('appTheme') || 'light') as AppTheme);
desktop.on('themeChanged', ({ appTheme }) => applyTheme(appTheme));
restCaret();

const draw = (id: string, view: ReactNode) =>
  createRoot(document.getElementById(id) as HTMLElement).render(<LocaleProvider>{view}</LocaleProvider>);

// Drawn separately, so that a window can be closed even if its view never appears.
if (!isMac) draw('window-control-box', <WindowControlBox />);
draw('root', <AppRoot asked={asked} />);

import { useEffect, useRef, useState } from 'react';
import { desktop } from '../../desktop/page';
import { OpenOutsideIcon, WebBackIcon, WebForwardIcon, WebRefreshIcon } from '../icons';
import { WindowManager, type WindowView } from '../services/windowManager';
import { useWindowTitle } from '../widgets/useWindowTitle';
import { useAppsText } from './texts';
import { HostedPageFrame } from './view/HostedPageFrame';
import { ToolButton } from './view/ToolButton';
import type { HostedPage, HostedPageChange } from './view/useHostedPage';
import './LinkViewWindow.css';

/** A web page behind a link. It can ask the program nothing. */
export const LinkViewWindow: WindowView<'linkview'> = ({ input: { url } }) => {
  const ownText = useAppsText();
  const page = useRef<HostedPage>(null);
  const [shown, setShown] = useState<HostedPageChange>();

  useWindowTitle(ownText('webPage'));
  useEffect(() => {
    const ends = [
      desktop.on('linkview-reload', ({ url }) => page.current?.open(url)),
      desktop.on('handle-webview-new-window', ({ url }) => page.current?.open(url)),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, []);

  const { canGoBack = false, canGoForward = false } = shown ?? {};
  const go = (to: 'back' | 'forward' | 'reload') => () => page.current?.go(to);
  const openOutside = () => WindowManager.openUrlByDefaultBrowser(shown?.url || url);
  return (
    <div className="link-window">
      <header className="tool-strip" data-title-strip>
        <ToolButton Icon={WebBackIcon} name={ownText('goBack')} isOff={!canGoBack} run={go('back')} />
        <ToolButton Icon={WebForwardIcon} name={ownText('forward')} isOff={!canGoForward} run={go('forward')} />
        <ToolButton Icon={WebRefreshIcon} name={ownText('refresh')} run={go('reload')} />
        <ToolButton Icon={OpenOutsideIcon} name={ownText('openOutside')} run={openOutside} />
      </header>
      <HostedPageFrame
        src={url}
        title={shown?.title || ownText('webPage')}
        failureText={ownText('noAccess')}
        changed={setShown}
        setPageRef={page}
      />
    </div>
  );
};

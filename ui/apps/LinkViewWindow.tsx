import { useEffect, useRef, useState } from 'react';
import { desktop } from '../../desktop/page';
import { OpenOutsideIcon, WebBackIcon, WebForwardIcon, WebRefreshIcon } from '../icons';
import { WindowManager, type WindowView } from '../services/windowManager';
import { useWindowTitle } from '../widgets/useWindowTitle';
import { useAppsText } from './texts';
import { HostedPageFrame } from './view/HostedPageFrame';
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
  const buttons = [
    { Icon: WebBackIcon, name: ownText('goBack'), isOff: !canGoBack, run: () => page.current?.go('back') },
    { Icon: WebForwardIcon, name: ownText('forward'), isOff: !canGoForward, run: () => page.current?.go('forward') },
    { Icon: WebRefreshIcon, name: ownText('refresh'), run: () => page.current?.go('reload') },
    {
      Icon: OpenOutsideIcon,
      name: ownText('openOutside'),
      run: () => WindowManager.openUrlByDefaultBrowser(shown?.url || url),
    },
  ];
  return (
    <div className="link-window">
      <header className="tool-strip" data-title-strip>
        {buttons.map(({ Icon, name, isOff, run }) => (
          <button
            key={name}
            type="button"
            className="icon-button icon-button-small"
            title={name}
            disabled={isOff}
            onClick={run}
          >
            <Icon color={isOff ? '--Ic09' : '--Ic03'} isPointer={!isOff} />
          </button>
        ))}
      </header>
      <HostedPageFrame src={url} failureText={ownText('noAccess')} changed={setShown} setPageRef={page} />
    </div>
  );
};

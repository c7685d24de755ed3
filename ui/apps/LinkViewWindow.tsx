import { useEffect, useRef, useState } from 'react';
import { desktop } from '../../desktop/page';
import { OpenOutsideIcon, WebBackIcon, WebForwardIcon, WebRefreshIcon } from '../icons';
import { WindowManager, type WindowView } from '../services/windowManager';
import { useText } from '../texts';
import { IconButton } from '../widgets/IconButton';
import { useWindowTitle } from '../widgets/useWindowTitle';
import { useOwnText } from './texts';
import { HostedPageFrame } from './view/HostedPageFrame';
import { PageToolStrip } from './view/PageToolStrip';
import type { HostedPage, HostedPageChange } from './view/useHostedPage';
import './LinkViewWindow.css';

/** Shows a web page that a link leads to. The page can't send requests to the program. */
export const LinkViewWindow: WindowView<'linkView'> = ({ input: { url } }) => {
  const text = useText();
  const ownText = useOwnText();
  const page = useRef<HostedPage>(null);
  const [shown, setShown] = useState<HostedPageChange>();

  useWindowTitle(ownText('webPage'));
  useEffect(() => {
    const ends = [
      desktop.on('showLink', ({ url }) => page.current?.open(url)),
      desktop.on('hostedWindowWanted', ({ url }) => page.current?.open(url)),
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
      <PageToolStrip data-title-strip>
        <IconButton isSmall Icon={WebBackIcon} title={ownText('goBack')} disabled={!canGoBack} onClick={go('back')} />
        <IconButton
          isSmall
          Icon={WebForwardIcon}
          title={ownText('forward')}
          disabled={!canGoForward}
          onClick={go('forward')}
        />
        <IconButton isSmall Icon={WebRefreshIcon} title={text('refresh')} onClick={go('reload')} />
        <IconButton isSmall Icon={OpenOutsideIcon} title={ownText('openOutside')} onClick={openOutside} />
      </PageToolStrip>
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

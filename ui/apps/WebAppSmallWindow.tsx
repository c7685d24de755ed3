import { Dropdown } from 'antd';
import { useEffect, useRef, useState } from 'react';
import { desktop } from '../../desktop/page';
import {
  AddToCommonAppsIcon,
  BackIcon,
  CloseAppIcon,
  CopyLinkIcon,
  HomeIcon,
  MinimizeIcon,
  MoreActionsIcon,
  RefreshIcon,
} from '../icons';
import { Toast } from '../services/toast';
import { WindowManager, type WindowView } from '../services/windowManager';
import { useText } from '../texts';
import { IconButton } from '../widgets/IconButton';
import { OnEscape } from '../widgets/OnEscape';
import { useWindowTitle } from '../widgets/useWindowTitle';
import { useOwnText } from './texts';
import { PageToolStrip } from './view/PageToolStrip';
import { type WebNavigation, WebNavigationView } from './view/WebNavigationView';
import './WebAppSmallWindow.css';

const close = () => desktop.tell('hideAndDestroy');

/** A light app in a small window with the shape of a phone. It has no other buttons than these. */
export const WebAppSmallWindow: WindowView<'webAppSmallWindow'> = ({ input: app }) => {
  const text = useText();
  const ownText = useOwnText();
  const page = useRef<WebNavigation>(null);
  const more = useRef<HTMLButtonElement>(null);
  const [canGoBack, setCanGoBack] = useState(false);
  const [pageTitle, setPageTitle] = useState('');
  /**
   * How the menu was opened. Only a key moves the focus into it, because a passing pointer mustn't take the focus from
   * the app.
   */
  const [menuOpenedBy, setMenuOpenedBy] = useState<'pointer' | 'key'>();
  const title = pageTitle || app.name;

  useWindowTitle(title || ownText('app'));
  useEffect(() => desktop.on('commonAppAdded', ({ notice }) => notice && Toast.show(notice)), []);

  const leaveMenu = () => {
    setMenuOpenedBy(undefined);
    more.current?.focus();
  };
  const refresh = () => page.current?.webPageRefresh();
  const item = (Icon: typeof BackIcon, label: string, onClick: () => void) => ({
    key: label,
    label,
    icon: <Icon width={16} height={16} color="--Ic04" />,
    onClick,
  });
  const addToCommon = () => desktop.tell('addCommonApp', { appItem: app });
  const items = [
    ...(app.fromCard ? [] : [item(AddToCommonAppsIcon, text('addToCommonApps'), addToCommon)]),
    item(MinimizeIcon, text('minimize'), WindowManager.minimize),
    item(CopyLinkIcon, text('copyUrl'), () => page.current?.copyCurrentUrl()),
  ];
  return (
    <div className="small-app">
      <PageToolStrip data-title-strip>
        {canGoBack && (
          <>
            <IconButton
              Icon={BackIcon}
              color="--Ic04"
              title={ownText('back')}
              onClick={() => page.current?.webPageGoBack()}
            />
            <i />
            <IconButton Icon={HomeIcon} color="--Ic04" title={ownText('home')} onClick={refresh} />
          </>
        )}
        <h1 title={title}>{title}</h1>
        {menuOpenedBy && <OnEscape run={leaveMenu} />}
        <Dropdown
          menu={{ items }}
          placement="bottomRight"
          autoFocus={menuOpenedBy === 'key'}
          open={menuOpenedBy !== undefined}
          onOpenChange={isOpen => setMenuOpenedBy(isOpen ? 'pointer' : undefined)}
        >
          <IconButton
            ref={more}
            Icon={MoreActionsIcon}
            color="--Ic04"
            title={ownText('more')}
            onClick={({ detail }) => detail === 0 && setMenuOpenedBy('key')}
          />
        </Dropdown>
        <IconButton Icon={RefreshIcon} color="--Ic04" title={text('refresh')} onClick={refresh} />
        <IconButton Icon={CloseAppIcon} color="--Ic04" title={ownText('close')} onClick={close} />
      </PageToolStrip>
      <main>
        <WebNavigationView
          src={app.uri}
          title={app.name}
          from="mini_win"
          mayRecord={!app.fromCard}
          loadFailedTips={app.appProtectiveNetTips}
          close={close}
          webTitleChanged={setPageTitle}
          webViewDidStopLoading={page => setCanGoBack(page.canGoBack)}
          setNavRef={page}
        />
      </main>
    </div>
  );
};

/*
 * Gathers requests to open an app from the desktop process, the event bus and the app center's own
 * page, and turns each into a tab, a small window, a notice or a change of the main tab. Each
 * request first passes the check of the protective net, which may ask the user; then an address is
 * chosen, and last the place where it opens. The tabs live in `useWebTabs`, and the first of them
 * is the app center itself.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { desktop } from '../../desktop/page';
import type { WebAppOpenRequest } from '../../shared/records';
import { openDialog } from '../services/dialogs';
import { eventBus } from '../services/eventBus';
import { Toast } from '../services/toast';
import { UsageStatistics } from '../services/usageStatistics';
import { checkInProtectiveNetRange } from '../services/utils/usageWindow';
import { WindowManager } from '../services/windowManager';
import { closeSettings, type LightApp, useAppDispatch, useAppState } from '../store';
import { changeTab } from '../store/tabActions';
import { useText } from '../texts';
import { AppCenterPage } from './center/AppCenterPage';
import { MobileOnlyNoticeModal } from './MobileOnlyNoticeModal';
import { useWebTabs, type WebTab } from './tabs/useWebTabs';
import { WebTabs } from './tabs/WebTabs';
import { useOwnText } from './texts';
import { hidesToolBar } from './view/toolBarRule';
import { WebNavigationView } from './view/WebNavigationView';

/**
 * The app center's own tab counts too, so 15 apps fit beside it.
 */
const MAX_TABS = 16;
const BUILT_IN = 'tilo://';

/** An app that is about to be opened in a tab. */
export type OpeningApp = LightApp & {
  name: string;
  /** Whether it was opened from the app center or its search, and not from a card or a hosted page. */
  fromAppList?: boolean;
  fromCard?: boolean;
  /**
   * Set once the user has agreed to go on in spite of the reminder; the tab's page gets it as
   * `loadFailedTips`.
   */
  appProtectiveNetTips?: string;
};
/**
 * A tab without `app` is the app center, and `pageOf` chooses by that.
 */
type AppTab = WebTab & { app?: OpeningApp };

/**
 * The comparison is strict: 'TRUE', 2 or a missing value count as no.
 */
const asksForToolBar = (wish: unknown) => [true, 'true', '1', 1].includes(wish as never);

/** A web page as an app of its own. Each request opens another tab. */
function appOf({ url, title = '', mini_win, isHaveAPPNavbar }: WebAppOpenRequest): OpeningApp {
  const hasToolBar = asksForToolBar(isHaveAPPNavbar) && !hidesToolBar(url);
  // The fresh id keeps `openIn` from taking the same address for an open tab. With `uri` and
  // `uri_pc` alike, `openAppUrl` finds the address under either setting and doesn't show the
  // notice for phones.
  return {
    ...{ id: `quon_${crypto.randomUUID()}`, name: title, app_name: title, uri: url, uri_pc: url },
    ...{ mini_win: Number(mini_win ?? false), fromCard: true, use_header: Number(hasToolBar) },
  };
}

/** The app center and the open apps, each in a tab. All apps are opened here, wherever they were chosen. */
export function ApplicationCenterContainer({ isShow }: { isShow: boolean }) {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const hasDesktopAddresses = useAppState(({ chat }) => Boolean(chat.configInfo?.AppCenterListVersionNew));
  const { tabs, active, ...webTabs } = useWebTabs<AppTab>({ key: 'applicationCenter', label: '' });
  const [phoneAddress, setPhoneAddress] = useState<string>();

  // An app that already has a tab skips the other cases: with 16 tabs open it still reaches
  // `webTabs.open`, while a new one gets the toast. Small windows are decided before the limit, so
  // they open even then.
  function openIn(app: OpeningApp, url: string) {
    const isOpen = tabs.some(({ key }) => key === app.id);
    if (!isOpen && app.uri?.startsWith(BUILT_IN)) {
      if (app.uri === `${BUILT_IN}volume`) dispatch(changeTab('native://drive'));
    } else if (!isOpen && app.mini_win) void WindowManager.open('webAppSmallWindow', { ...app, uri: url });
    else if (!isOpen && tabs.length >= MAX_TABS) Toast.showTextWithKey('tooManyTabs');
    else webTabs.open({ key: app.id, label: app.name, icon: app.ico, url, app });
  }
  function openAppUrl(app: OpeningApp) {
    // Where desktop addresses are in use, `uri` alone means an app for phones: it gets the notice,
    // no tab, and isn't counted in the statistics.
    const isForPhones = hasDesktopAddresses && !app.uri_pc && app.uri && !app.uri.startsWith(BUILT_IN);
    if (isForPhones) return setPhoneAddress(app.uri ?? '');
    openIn(app, (hasDesktopAddresses ? app.uri_pc : app.uri) ?? '');
    UsageStatistics.sendPv({ functionID: app.id, functionType: 'applications' });
    void UsageStatistics.sendLocalPv();
  }
  async function openAppWithCheckInProtectiveNetRange(app: OpeningApp) {
    const { isInProtectiveNet, appUseTip } = checkInProtectiveNetRange(app);
    if (!isInProtectiveNet) return openAppUrl(app);
    const isSure = await openDialog('confirm', {
      alertType: 'confirm',
      title: text('netProtectionReminder'),
      message: appUseTip,
      confirmTitle: text('continueVisit'),
    });
    if (isSure) openAppUrl({ ...app, appProtectiveNetTips: appUseTip });
  }
  function quonOpenUrlWithPC(request: WebAppOpenRequest) {
    if (!request.url) return Toast.showTextWithKey('openFailedWithoutUrl');
    // A small window leaves the main window as it is. Otherwise the application tab must come to
    // the front first; if that change is refused, nothing opens and the settings stay.
    if (!request.mini_win) {
      if (!dispatch(changeTab('native://application'))) return;
      dispatch(closeSettings());
    }
    void openAppWithCheckInProtectiveNetRange(appOf(request));
  }

  // The effect below subscribes only once, yet these handlers see the latest render. Plain
  // closures would keep the first render's `tabs` and miss both open apps and the limit.
  const openRequested = useEffectEvent(quonOpenUrlWithPC);
  const openFound = useEffectEvent((app: LightApp) => {
    void openAppWithCheckInProtectiveNetRange({ ...app, name: app.app_name ?? '', fromAppList: true });
  });
  useEffect(() => {
    const ends = [desktop.on('openWebApp', openRequested), eventBus.addListener('openApp', openFound)];
    return () => {
      for (const end of ends) end();
    };
  }, []);

  const pageOf = ({ key, label, url = '', app }: AppTab) =>
    app ? (
      <WebNavigationView
        src={url}
        title={app.name}
        from="app"
        fromAppList={app.fromAppList}
        mayRecord={app.fromAppList}
        showToolBar={Boolean(app.use_header)}
        loadFailedTips={app.appProtectiveNetTips}
        close={() => webTabs.close(key)}
        webTitleChanged={title => webTabs.rename(key, title || label)}
      />
    ) : (
      <AppCenterPage isShow={isShow && key === active} openAppUrl={openAppWithCheckInProtectiveNetRange} />
    );
  // The app center's label is looked up at each render and not kept with the tabs.
  const [first, ...others] = tabs;
  return (
    <>
      <WebTabs
        {...webTabs}
        active={active}
        tabs={[{ ...(first as AppTab), label: ownText('applicationCenter') }, ...others]}
        pageOf={pageOf}
      />
      {phoneAddress !== undefined && (
        <MobileOnlyNoticeModal address={phoneAddress} onClose={() => setPhoneAddress(undefined)} />
      )}
    </>
  );
}

import type { NavTab } from '../store';
import { useWebTabs, type WebTab } from './tabs/useWebTabs';
import { WebTabs } from './tabs/WebTabs';
import { hidesToolBar } from './view/toolBarRule';
import { WebNavigationView } from './view/WebNavigationView';

/** A web page of the enterprise as one of the main window's tabs, with inner tabs for the pages that it opens. */
export function PortalTabsContainer({ tab: { uri, title: titles, script, ico } }: { tab: NavTab }) {
  const title = titles['zh-Hans'] ?? '';
  const { tabs, active, ...webTabs } = useWebTabs<WebTab>({ key: 'portal', label: title, icon: ico, url: uri });
  const pageOf = ({ key, url = '' }: WebTab) => {
    const isHome = key === 'portal';
    return (
      <WebNavigationView
        src={url}
        title={isHome ? title : ''}
        from={isHome ? 'tab-home' : 'tab-child'}
        showToolBar={!hidesToolBar(uri)}
        portal={{ uri, script }}
        mayRecord={isHome}
        onOpenInNewTab={url => webTabs.open({ key: url, label: '', icon: ico, url })}
        close={isHome ? undefined : () => webTabs.close(key)}
        webTitleChanged={isHome ? undefined : title => webTabs.rename(key, title)}
      />
    );
  };
  return <WebTabs {...webTabs} tabs={tabs} active={active} pageOf={pageOf} />;
}

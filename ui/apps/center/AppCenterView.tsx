import { useRef } from 'react';
import { ModuleSearchBox } from '../../search';
import { type LightApp, useAppDispatch, useAppState } from '../../store';
import { initAllApps } from '../../store/appCenterActions';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { NetworkAlert } from '../../widgets/NetworkAlert';
import { UserWatermark } from '../../widgets/UserWatermark';
import { useOwnText } from '../texts';
import { AppCenterBanners } from './AppCenterBanners';
import { AppIconItem } from './AppIconItem';
import { CommonAppsSection } from './CommonAppsSection';
import { ScrollSpyNav } from './ScrollSpyNav';
import './AppCenterView.css';

const troubles = { 100: 'client_network_disconnect', 110: 'client_network_unavailable', 111: undefined };

interface AppCenterViewProps {
  /** Whether the app center's tab is shown. */
  isShow: boolean;
  openAppUrl(app: LightApp): void;
}

export function AppCenterView({ isShow, openAppUrl }: AppCenterViewProps) {
  const text = useText();
  const ownText = useOwnText();
  const dispatch = useAppDispatch();
  const scroller = useRef<HTMLDivElement>(null);
  const { appList, appListState, appCenterAds = [] } = useAppState(state => state.appCenter);
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableAppCenterWatermark));
  const trouble = useAppState(({ chat }) => troubles[chat.clientNetworkStatus ?? 111]);

  const sections = appList.map(({ categoryID, categoryName, appList }) => {
    const title = categoryName || ownText('uncategorised');
    const content = (
      <>
        <h3 className="rows-title">{title}</h3>
        <div className="app-icon-grid">
          {appList.map(app => (
            <AppIconItem key={app.id} app={app} onClick={openAppUrl} />
          ))}
        </div>
      </>
    );
    return { key: categoryID, title, content };
  });
  return (
    <div className="app-center">
      {trouble && <NetworkAlert errorCode={trouble} apiType="api_tilo_all_contacts" />}
      <div ref={scroller} className="app-center-scroller">
        <div className="app-center-head">
          <h1>{text('applicationCenter')}</h1>
          <ModuleSearchBox tab="native://application" hideGroupButton />
        </div>
        <UserWatermark isDisplay={isMarked}>
          <CommonAppsSection openAppUrl={openAppUrl} />
          <AppCenterBanners ads={appCenterAds} isShow={isShow} />
          <h2>{text('allApps')}</h2>
          <ListFaces
            state={appListState}
            isEmpty={!appList.length}
            emptyText={text('noApps')}
            failedText={text('appsLoadFailed')}
            onRetry={() => void dispatch(initAllApps())}
          >
            <ScrollSpyNav sections={sections} container={scroller} />
          </ListFaces>
        </UserWatermark>
      </div>
    </div>
  );
}

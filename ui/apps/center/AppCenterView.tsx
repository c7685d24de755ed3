import { type LightApp, useAppDispatch, useAppState } from '../../store';
import { initAllApps } from '../../store/appCenter';
import { useText } from '../../texts';
import { ListFaces } from '../../widgets/ListFaces';
import { UserWatermark } from '../../widgets/UserWatermark';
import { useAppsText } from '../texts';
import { AppIconItem } from './AppIconItem';
import './AppCenterView.css';

export function AppCenterView({ openAppUrl }: { openAppUrl(app: LightApp): void }) {
  const text = useText();
  const ownText = useAppsText();
  const dispatch = useAppDispatch();
  const { appList, appListState, commonAppList = [] } = useAppState(state => state.appCenterModel);
  const isMarked = useAppState(({ chat }) => Boolean(chat.configInfo?.EnableAppCenterWatermark));
  return (
    <div className="app-center">
      <h1>{text('applicationCenter')}</h1>
      <UserWatermark isDisplay={isMarked}>
        <h2>{text('commonApps')}</h2>
        <div className="app-icon-grid">
          {commonAppList.map(app => (
            <AppIconItem key={app.id} app={app} onClick={openAppUrl} />
          ))}
        </div>
        <h2>{text('allApps')}</h2>
        <ListFaces
          state={appListState}
          isEmpty={!appList.length}
          emptyText={text('no_apps')}
          failedText={text('apps_load_failed')}
          onRetry={() => void dispatch(initAllApps())}
        >
          {appList.map(({ categoryID, categoryName, appList }) => (
            <section key={categoryID}>
              <h3>{categoryName || ownText('uncategorised')}</h3>
              <div className="app-icon-grid">
                {appList.map(app => (
                  <AppIconItem key={app.id} app={app} onClick={openAppUrl} />
                ))}
              </div>
            </section>
          ))}
        </ListFaces>
      </UserWatermark>
    </div>
  );
}

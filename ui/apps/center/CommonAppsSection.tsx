/*
 * Shows the common apps from the store as a grid of icons and hands a clicked one to openAppUrl.
 * The store decides what is seen: the grid, or an error line with a retry button if loading failed
 * and there is nothing to show. The two dialogs hang on local flags, which are independent so that
 * the adding dialog can also open the editing one.
 */
import { Button } from 'antd';
import { useState } from 'react';
import { type LightApp, useAppDispatch, useAppState } from '../../store';
import { initAllApps, initCommonAppList, MAX_COMMON_APPS } from '../../store/appCenterActions';
import { useText } from '../../texts';
import { AddCommonAppsModal } from './AddCommonAppsModal';
import { AppIconItem } from './AppIconItem';
import { CommonAppEditModal } from './CommonAppEditModal';
import './CommonAppsSection.css';

/** The user's own list of apps. */
export function CommonAppsSection({ openAppUrl }: { openAppUrl(app: LightApp): void }) {
  const text = useText();
  const dispatch = useAppDispatch();
  // A missing list counts as empty, so before the first load the grid holds just the button for
  // adding.
  const apps = useAppState(state => state.appCenter.commonAppList) ?? [];
  // This matters only while the list is empty: apps already in the store stay visible after a
  // failed reload.
  const hasFailed = useAppState(state => state.appCenter.commonAppListState === 'error');
  const appList = useAppState(state => state.appCenter.appList);
  const [isAdding, setAdding] = useState(false);
  const [isEditing, setEditing] = useState(false);
  // initCommonAppList needs the full app list as its argument. While that is still empty,
  // initAllApps is dispatched instead.
  const retryGetCommonApps = () => void dispatch(appList.length ? initCommonAppList(appList) : initAllApps());
  return (
    <section className="common-apps">
      <header>
        <h2>{text('commonApps')}</h2>
        <Button type="text" size="small" onClick={() => setEditing(true)}>
          {text('manage')}
        </Button>
      </header>
      {hasFailed && !apps.length ? (
        <p role="alert">
          {text('commonAppsLoadFailed')}
          <Button type="link" size="small" onClick={retryGetCommonApps}>
            {text('retry')}
          </Button>
        </p>
      ) : (
        <div className="app-icon-grid">
          {apps.map(app => (
            <AppIconItem key={app.id} app={app} onClick={openAppUrl} />
          ))}
          {apps.length < MAX_COMMON_APPS && (
            <button type="button" className="app-icon-item" onClick={() => setAdding(true)}>
              <span className="app-icon-picture common-apps-add" aria-hidden="true" />
              <span className="app-icon-name">{text('addCommonApps')}</span>
            </button>
          )}
        </div>
      )}
      {isAdding && <AddCommonAppsModal onClose={() => setAdding(false)} onEdit={() => setEditing(true)} />}
      {isEditing && <CommonAppEditModal onClose={() => setEditing(false)} />}
    </section>
  );
}

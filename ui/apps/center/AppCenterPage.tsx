import { useEffect, useState } from 'react';
import { desktop } from '../../../desktop/page';
import { eventBus } from '../../services/eventBus';
import { logger } from '../../services/logger';
import { AppCenterApi } from '../../services/servers';
import { Toast } from '../../services/toast';
import { type LightApp, useAppDispatch } from '../../store';
import { addCommonApp, initAllApps, updateBadgeWithData } from '../../store/appCenterActions';
import { storedText, useLocale } from '../../texts';
import { later } from '../../widgets/later';
import type { OpeningApp } from '../ApplicationCenterContainer';

const AppCenterView = later(async () => (await import('./AppCenterView')).AppCenterView);

const notices = { 0: 'addSucceeded', 1: 'addFailed', 2: 'alreadyCommonApp' } as const;

/** Keeps the apps and their unread counts up to date, also while another tab is shown. */
function useAppCenterData() {
  const dispatch = useAppDispatch();
  const locale = useLocale();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the server answers in the user's language
  useEffect(() => void dispatch(initAllApps()), [dispatch, locale]);
  useEffect(() => {
    const reload = () => void dispatch(initAllApps());
    /** A small window can't change the list itself, and asks for it here. */
    const addFromSmallWindow = async ({ appItem }: { appItem: unknown }) => {
      const code = await dispatch(addCommonApp((appItem as LightApp).id));
      if (code) desktop.tell('commonAppAdded', { notice: storedText(notices[code]) ?? '' });
      else Toast.showTextWithKey('noAppFound');
    };
    const ends = [
      desktop.on('addCommonApp', app => void addFromSmallWindow(app)),
      desktop.on('mainWindowBack', reload),
      eventBus.addListener('appTabClicked', reload),
      desktop.on('appBadges', data => void dispatch(updateBadgeWithData(data))),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [dispatch]);
}

/** For an app that wants it, gets an address at which the user is signed in already. */
async function signedIn(app: LightApp) {
  if (Number(app.is_sso) !== 1) return app;
  const { uri } = await AppCenterApi.getSSOUrl(app.id);
  return { ...app, uri, uri_pc: app.uri_pc && uri };
}

interface AppCenterPageProps {
  isShow: boolean;
  openAppUrl(app: OpeningApp): unknown;
}

/** The app center: the user's own list and all apps of the enterprise. */
export function AppCenterPage({ isShow, openAppUrl }: AppCenterPageProps) {
  useAppCenterData();
  const [wasShown, setWasShown] = useState(isShow);
  if (isShow && !wasShown) setWasShown(true);
  const open = (app: LightApp) =>
    void signedIn(app).then(
      app => void openAppUrl({ ...app, name: app.app_name ?? '', fromAppList: true }),
      error => {
        logger.error('no address for an app', error);
        Toast.showTextWithKey('errorOccurred');
      },
    );
  return wasShown && <AppCenterView isShow={isShow} openAppUrl={open} />;
}

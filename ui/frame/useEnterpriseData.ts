import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { database } from '../services/database';
import { logger } from '../services/logger';
import { checkSetQuickAuthFilter, getPcMainTabLastTime, useSession } from '../services/session';
import { ShortcutKeyManager } from '../services/shortcutKeys';
import { uploadDownloadManager } from '../services/transfers';
import { UsageStatistics } from '../services/usageStatistics';
import { isOlderThan } from '../services/utils/dates';
import { useAppDispatch, type Work } from '../store';
import { getDefaultChannelList } from '../store/chat/loadChannels';
import { followRows } from '../store/chat/rows';
import { followTransfers } from '../store/chat/uploads';
import { initContactsDB, initLoggedInUserProfileDetail } from '../store/contactsActions';
import { followDriveUploads } from '../store/driveActions';
import { checkTab } from '../store/tabActions';

/** Tabs that were loaded longer ago are loaded again when the user comes back. */
const TABS_AGE_MS = 2 * 3600_000;

/** Reads from the database what the enterprise allows. */
const readSysConfig = (): Work => async dispatch => {
  const config = await database.query('getSysConfig').catch(error => logger.warn('readSysConfig', error));
  if (!config) return;
  uploadDownloadManager.limitSize(config.MaximumInputFileSize);
  dispatch({ type: 'UPDATE_CONFIG', config });
};

const checkOldTabs = (): Work => async (dispatch, getState) => {
  const isOld = isOlderThan(TABS_AGE_MS, getPcMainTabLastTime());
  if (isOld || getState().tabs.navTabsState === 'error') await dispatch(checkTab());
};

/**
 * Loads what belongs to the current enterprise, and looks for news when the user comes back to the window. `enterprise`
 * is missing while the user changes to another one.
 */
export function useEnterpriseData(enterprise?: string | number) {
  const dispatch = useAppDispatch();
  useEffect(() => dispatch(followRows()), [dispatch]); // before the rows are read
  useEffect(() => {
    if (!enterprise) return;
    // First, even before the list is drawn, because the conversations are what the user waits for.
    dispatch(getDefaultChannelList()).catch(error => logger.error('initDefaultChannels error:', error));
    void dispatch(checkTab());
    void dispatch(readSysConfig());
    void dispatch(initContactsDB());
    void dispatch(initLoggedInUserProfileDetail());
    void ShortcutKeyManager.registerShowOrHideWindowShortcutKey();
  }, [enterprise, dispatch]);

  const sendsPictures = useSession(({ config }) => config.enable_image_send !== 0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key goes and comes with the right to send pictures
  useEffect(() => {
    if (enterprise) void ShortcutKeyManager.registerScreenshotShortcutKey();
  }, [enterprise, sendsPictures]);

  useEffect(() => dispatch(followTransfers()), [dispatch]);
  useEffect(() => dispatch(followDriveUploads()), [dispatch]);

  useEffect(() => {
    const ends = [
      desktop.on('sysConfig', () => void dispatch(readSysConfig())),
      desktop.on('mainWindowBack', () => {
        void dispatch(checkOldTabs());
        void dispatch(readSysConfig());
        checkSetQuickAuthFilter();
        UsageStatistics.sendPv({ functionID: 'main-win-focus', functionType: 'win-focus' });
        void UsageStatistics.sendLocalPv();
      }),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [dispatch]);
}

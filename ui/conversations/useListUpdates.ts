/*
 * Connects the conversation list to what can change it. One effect lasts as long as the column and
 * passes pushes and the back end's events to the store; the other starts anew with each
 * connection, loads the list and tries again after failures. Whatever they listen to or wait for
 * is ended in their cleanup, so that leaving the column leaves no listener or timer behind.
 */
import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { ExceptionReporter } from '../services/exceptionReporter';
import { logger } from '../services/logger';
import { onPushes } from '../services/messages';
import { useAppDispatch, useAppState, type Work } from '../store';
import { getAppBadge } from '../store/appCenterActions';
import { enterChannel } from '../store/chat/goTo';
import { initChannelList, syncContactsChange } from '../store/chat/loadChannels';
import { takePushes } from '../store/chat/takePushes';
import { initContactsDB } from '../store/contactsActions';
import { checkSocketStatus } from '../store/linkActions';

/** The pauses before the second, third and fourth attempt to load the list. */
const RETRIES_MS = [30_000, 60_000, 120_000];

/**
 * Acts only after a failure, so a directory that is loaded or still loading isn't started twice.
 */
const retryDirectory = (): Work<void> => (dispatch, getState) => {
  if (getState().contacts.initState === 'error') void dispatch(initContactsDB());
};

/** What waits in the apps may have changed while there was no link. */
const retryBadges = (): Work<void> => (dispatch, getState) => {
  if (getState().appCenter.appList.length) void dispatch(getAppBadge());
};

/** Keeps the list up to date: loads it whenever the link to the server is open, and applies every push. */
export function useListUpdates() {
  const dispatch = useAppDispatch();
  const isConnected = useAppState(state => state.link.socketStatus === 'connected');

  useEffect(() => {
    void dispatch(checkSocketStatus());
    const attempt = (work: Work) =>
      void dispatch(work).catch(error => logger.error('initDefaultChannels error:', error));
    const online = () => {
      dispatch(retryDirectory());
      ExceptionReporter.sendException({ errorUrl: 'master/online', errorInfo: { msg: '设备连入网络' } });
    };
    addEventListener('online', online);
    // Each entry ends one subscription when it is called.
    const ends = [
      onPushes(pushes => dispatch(takePushes(pushes))),
      () => removeEventListener('online', online),
      desktop.on('contactsInit', ({ contacts_status }) => {
        if (contacts_status !== 'initSuccess') return;
        attempt(syncContactsChange());
        dispatch(retryDirectory()); // the back end has repeated it by itself
      }),
      desktop.on('enterChannel', ({ cid }) => dispatch(enterChannel(cid))),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [dispatch]);

  useEffect(() => {
    if (!isConnected) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    // `clearTimeout` can't stop a load that is under way; this keeps it from setting a new timer
    // after the cleanup.
    let isOver = false;
    const load = async (failCount: number) => {
      const isLoaded = await dispatch(initChannelList());
      // With a `failCount` of 0, 1 and 2 the pause is 30, 60 and 120 seconds. At the fourth
      // attempt the index is 3, there is no pause, and the attempts end until the next connection.
      const waitMs = RETRIES_MS[failCount];
      if (isLoaded || isOver || waitMs === undefined) return;
      const errorUrl = 'Master/requestAllChannel/requestAllChannelFailCount';
      ExceptionReporter.sendException({ errorUrl, errorInfo: { failCount: failCount + 1 } });
      timer = setTimeout(() => void load(failCount + 1), waitMs);
    };
    void load(0);
    dispatch(retryBadges());
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isConnected, dispatch]);
}

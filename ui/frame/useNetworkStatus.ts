import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { useAppDispatch, useAppState } from '../store';
import { changeNetworkStatus, reconnect } from '../store/linkActions';

/** How often it is checked whether a missing network or service is back. */
const LOOK_AGAIN_MS = 2000;
const check = () => desktop.tell('checkNetwork');

/** Keeps the store informed whether this machine is online and whether the service answers. */
export function useNetworkStatus() {
  const dispatch = useAppDispatch();
  const isMissing = useAppState(state => state.chat.clientNetworkStatus !== 111);

  useEffect(() => {
    const online = () => {
      dispatch(changeNetworkStatus(navigator.onLine ? 111 : 100));
      check();
    };
    const offline = () => dispatch(changeNetworkStatus(100));
    // The connection used the network that is gone, and would take half a minute to notice that.
    const back = () => {
      online();
      void dispatch(reconnect());
    };
    online();
    addEventListener('online', back);
    addEventListener('offline', offline);
    const stopListening = desktop.on('networkChecked', ({ isNetworkAvailable }) => {
      const status = isNetworkAvailable ? 111 : 110;
      dispatch(changeNetworkStatus(navigator.onLine ? status : 100));
    });
    return () => {
      removeEventListener('online', back);
      removeEventListener('offline', offline);
      stopListening();
    };
  }, [dispatch]);

  useEffect(() => {
    if (!isMissing) return undefined;
    const timer = setInterval(check, LOOK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [isMissing]);
}

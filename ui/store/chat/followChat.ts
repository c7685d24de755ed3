import { desktop } from '../../../desktop/page';
import type { LinkState } from '../../../shared/records';
import { logger } from '../../services/logger';
import { onPushes } from '../../services/messages';
import type { Work } from '..';
import { getDefaultChannelList, initChannelList } from './loadChannels';
import { takePushes } from './takePushes';

/** Shows the stored conversations and keeps them like the server's. Returns the function that ends it. */
export const followChat = (): Work<() => void> => dispatch => {
  const attempt = (work: Promise<unknown>) => void work.catch(error => logger.error('followChat', error));
  const hear = ({ status, socketError }: LinkState) => {
    dispatch({ type: 'WS_STATUS_CHANGED', socketStatus: status, socketError });
    if (status === 'connected') attempt(dispatch(initChannelList()));
  };
  const ends = [onPushes(pushes => dispatch(takePushes(pushes))), desktop.on('ws_status', hear)];
  attempt(dispatch(getDefaultChannelList()));
  attempt(desktop.call('ws_get_status').then(state => state && hear(state)));
  return () => {
    for (const end of ends) end();
  };
};

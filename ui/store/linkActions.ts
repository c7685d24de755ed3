import { desktop } from '../../desktop/page';
import type { LinkState } from '../../shared/records';
import { ExceptionReporter } from '../services/exceptionReporter';
import { AuthorizationManager } from '../services/session';
import type { Work } from '.';
import type { ClientNetworkStatus } from './chat';

const renewOldToken = async () => {
  if (AuthorizationManager.isExpired()) await AuthorizationManager.refresh();
};
const linkFields = ({ status, socketError }: LinkState) => ({ socketStatus: status, socketError });

let isFollowing = false;

/** Learns how the link to the chat server is, and from then on of every change. */
export const checkSocketStatus = (): Work => async dispatch => {
  if (!isFollowing) {
    isFollowing = true;
    desktop.on('linkChanged', link => {
      if (link.status === 'unconnected')
        ExceptionReporter.sendException({
          errorUrl: 'action/channel/checkSocketStatus',
          errorInfo: `socket disconnected ${link.socketError}`,
        });
      dispatch({ type: 'CHANGE_LINK', ...linkFields(link) });
    });
    desktop.on('onlineLog', ExceptionReporter.sendException);
  }
  await renewOldToken();
  const link = await desktop.call('linkState');
  if (link) dispatch({ type: 'CHANGE_LINK', ...linkFields(link) });
};

/** Has the back end connect again; what the user asked for is counted there. */
export const reconnect =
  (isUserReconnect = false): Work =>
  async (dispatch, getState) => {
    await renewOldToken();
    desktop.tell('reconnect', { isUserReconnect });
    if (getState().link.isConnecting) return;
    dispatch({ type: 'RECONNECT_LINK', isConnecting: true });
    setTimeout(() => dispatch({ type: 'RECONNECT_LINK', isConnecting: false }), 3000);
  };

export const changeNetworkStatus =
  (clientNetworkStatus: ClientNetworkStatus): Work<void> =>
  (dispatch, getState) => {
    if (getState().chat.clientNetworkStatus !== clientNetworkStatus)
      dispatch({ type: 'CHANGE_NETWORK_STATUS', clientNetworkStatus });
  };

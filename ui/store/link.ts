import type { SocketConnectError, SocketStatus } from '../../shared/records';
import { assign, makeDataSlice } from './slice';

/** The link to the chat server. */
export interface LinkState {
  socketStatus?: SocketStatus;
  socketError?: SocketConnectError;
  /** The user has asked for another attempt less than 3 s ago. */
  isConnecting?: boolean;
}

export interface LinkActions {
  CHANGE_LINK: Required<Pick<LinkState, 'socketStatus' | 'socketError'>>;
  RECONNECT_LINK: { isConnecting: boolean };
}

export const linkReducer = makeDataSlice<LinkState, LinkActions>({}, { CHANGE_LINK: assign, RECONNECT_LINK: assign });

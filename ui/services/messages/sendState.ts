import { type Message, messageSendState } from '../../../shared/records';

const { SENDING, UPLOADING, SUCCESSFUL, SEND_ERR, UPLOAD_ERR } = messageSendState;
type Sent = Pick<Message, 'sendState'>;

export const isOnItsWay = ({ sendState }: Sent) => sendState === SENDING || sendState === UPLOADING;
export const hasFailed = ({ sendState }: Sent) => sendState === SEND_ERR || sendState === UPLOAD_ERR;
export const isSent = ({ sendState }: Sent) => sendState === SUCCESSFUL;

/**
 * Whether the server can be asked about this message. It doesn't know unsent ones, nor group events and recalls, which
 * the back end makes of the server's commands.
 */
export const isKnownToServer = (message: Message) =>
  isSent(message) && message.type !== 'text/system' && !message.isRecalled;

import { Spin } from 'antd';
import { type Message, messageSendState } from '../../../shared/records';
import { StateMark } from '../../widgets/StateMark';

const { SENDING, UPLOADING, UPLOAD_ERR, SEND_ERR } = messageSendState;

/** Beside the user's own message: on its way, or failed. */
export function SendState({ message: { sendState } }: { message: Message }) {
  if (sendState === SENDING || sendState === UPLOADING) return <Spin size="small" />;
  if (sendState === SEND_ERR || sendState === UPLOAD_ERR) return <StateMark kind="error" />;
  return null;
}

import { Spin } from 'antd';
import { useEffect, useRef } from 'react';
import { type Message, messageSendState } from '../../../shared/records';
import { hasFailed, isOnItsWay } from '../../services/messages';
import { uploadDownloadManager } from '../../services/transfers';
import { useAppDispatch, useAppState } from '../../store';
import { resendMsg } from '../../store/chat/sendMsg';
import { reuploadMsg } from '../../store/chat/uploads';
import { useText } from '../../texts';
import { StateMark } from '../../widgets/StateMark';

const { UPLOADING, SEND_ERR } = messageSendState;
/** Ignores a second click that comes too soon after the first to be meant. */
const BETWEEN_CLICKS_MS = 1000;

/** If the upload isn't in the list any more, it is started again. */
function useResumedUpload(message: Message) {
  const dispatch = useAppDispatch();
  const isLost = message.sendState === UPLOADING && !uploadDownloadManager.findTask(message.id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each message that is shown
  useEffect(() => {
    if (isLost) void dispatch(reuploadMsg(message));
  }, [isLost, dispatch]);
}

/** Shown beside the user's own message: it is being sent, or has failed and can be sent again. */
export function SendState({ message }: { message: Message }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const lastClick = useRef(Number.NEGATIVE_INFINITY);
  useResumedUpload(message);
  const { id, sendState } = message;
  const isRecalling = useAppState(({ chat }) => chat.recallingMsgIds?.includes(id));
  if (isRecalling || isOnItsWay(message)) return <Spin size="small" />;
  if (!hasFailed(message)) return null;
  const tryAgain = () => {
    if (performance.now() - lastClick.current < BETWEEN_CLICKS_MS) return;
    lastClick.current = performance.now();
    void (sendState === SEND_ERR ? dispatch(resendMsg(message)) : dispatch(reuploadMsg(message)));
  };
  return (
    <button
      type="button"
      className="message-failed"
      aria-label={text('retry')}
      title={text('retry')}
      onClick={tryAgain}
    >
      <StateMark kind="error" />
    </button>
  );
}

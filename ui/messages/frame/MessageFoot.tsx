import { type Message, messageSendState } from '../../../shared/records';
import { useLive } from '../../services/live';
import { useNames } from '../../services/messages';
import { getUid } from '../../services/session/identity';
import { uploadDownloadManager } from '../../services/transfers';
import { useAppDispatch } from '../../store';
import { reuploadMsg } from '../../store/chat/uploads';
import { useText } from '../../texts';
import { Receipt } from './Receipt';

function Whisper({ message: { from, content } }: { message: Message }) {
  const text = useText();
  const isOwn = from.user === String(getUid());
  const readers = useNames(nameOf =>
    isOwn ? (content.whispers as string[]).flatMap(id => nameOf(id) ?? []).join('、') : '',
  );
  return (
    <span className="message-whisper">
      {text('whisper_msg')}
      {readers && `：${readers}`}
    </span>
  );
}

/** An upload that has stopped on the way goes on from there. */
function StoppedUpload({ message }: { message: Message }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const task = useLive(uploadDownloadManager.byMessage, message.id);
  const progress = task?.progress || message.progress;
  if (!progress) return null;
  return (
    <span>
      {`${text('uploaded')} ${Math.ceil(progress * 10_000) / 100}%  `}
      <button type="button" className="message-go-on" onClick={() => void dispatch(reuploadMsg(message))}>
        {text('continueSend')}
      </button>
    </span>
  );
}

/** What there is to say below a message: for whom it is, how long it stays, or who has read it. */
export function MessageFoot({ message }: { message: Message }) {
  const text = useText();
  const { content, sendState } = message;
  if (sendState === messageSendState.UPLOAD_ERR) return <StoppedUpload message={message} />;
  if ((content.whispers as string[] | undefined)?.length) return <Whisper message={message} />;
  if (content.messageType === 'text/burn')
    return <span className="message-burn">{text('burn_after_reading_msg')}</span>;
  return sendState === messageSendState.SUCCESSFUL ? <Receipt message={message} /> : null;
}

import { type Message, messageSendState } from '../../../shared/records';
import { useLive } from '../../services/live';
import { isSent, secrecyOf, useNames } from '../../services/messages';
import { getUid } from '../../services/session';
import { uploadDownloadManager } from '../../services/transfers';
import { useAppDispatch } from '../../store';
import { reuploadMsg } from '../../store/chat/uploads';
import { useText } from '../../texts';
import { Receipt } from './Receipt';

const Mark = ({ path }: { path: string }) => (
  <svg viewBox="0 0 12 12" aria-hidden="true">
    <path d={path} />
  </svg>
);
/** The icon of a closed mouth. */
const QUIET = 'M6 1a5 5 0 1 0 0 10A5 5 0 0 0 6 1zM4.2 4.4v.1M7.8 4.4v.1M3.6 7.6h4.8M4.8 6.8v1.6M7.2 6.8v1.6';
const FLAME =
  'M6 1c.4 2 3.2 3 3.2 5.9A3.2 3.2 0 0 1 6 10.9a3.2 3.2 0 0 1-3.2-3.3c0-1.2.6-2 1.3-2.7.2.9.6 1.3 1.1 1.5C5 4.3 5.1 2.5 6 1z';

function Whisper({ message: { from, content } }: { message: Message }) {
  const text = useText();
  const isOwn = from.user === getUid();
  const readers = useNames(nameOf =>
    isOwn ? (content.whispers ?? []).flatMap(id => nameOf(id) ?? []).join('、') : '',
  );
  return (
    <span>
      <Mark path={QUIET} />
      {text('whisper')}
      {readers && `：${readers}`}
    </span>
  );
}

/** Continues an upload that was interrupted. */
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
        {text('continueSending')}
      </button>
    </span>
  );
}

/** The line below a message: who may read it, that it is deleted after reading, or who has read it. */
export function MessageFoot({ message }: { message: Message }) {
  const text = useText();
  const { content, sendState } = message;
  if (sendState === messageSendState.UPLOAD_ERR) return <StoppedUpload message={message} />;
  const secrecy = secrecyOf(content);
  if (secrecy === 'whisper') return <Whisper message={message} />;
  if (secrecy)
    return (
      <span className="message-burn">
        <Mark path={FLAME} />
        {text(secrecy)}
      </span>
    );
  return isSent(message) ? <Receipt message={message} /> : null;
}

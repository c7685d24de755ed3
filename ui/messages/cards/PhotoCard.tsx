import { Spin } from 'antd';
import { drawable } from '../../../desktop/page';
import { getFileShowName } from '../../services/utils/files';
import { pictureWindow } from '../../services/utils/pictureSizes';
import { WindowManager } from '../../services/windowManager';
import { useText } from '../../texts';
import { usePicture } from '../../widgets/usePicture';
import type { CardProps } from './card';
import { DownloadButton } from './DownloadButton';
import { sizeInCard, sizeOf } from './mediaSize';
import { fileOf, useMessageFile } from './messageFile';
import { TransferRing } from './TransferRing';
import { usePictureSource } from './usePictureSource';
import './PhotoCard.css';

const LEAST_WINDOW = { width: 720, height: 600 };
/** The least size of a window that opens from the history, which is small itself. */
const LEAST_BESIDE_HISTORY = { width: 530, height: 560 };

/** A picture, or its name where it can't be drawn here. */
function Picture({ source, name, onError }: { source: string; name: string; onError(): void }) {
  const text = useText();
  const { src, onError: leaveOut } = usePicture(source);
  if (!src) return getFileShowName(name, 40) || text('image');
  const fail = () => {
    leaveOut();
    onError();
  };
  return <img src={drawable(src)} alt={name} decoding="async" onError={fail} />;
}

/** A picture. Its place has the final size from the beginning, also before the picture is loaded. */
export function PhotoCard({ message, place }: CardProps<'media/image'>) {
  const text = useText();
  const { name, media } = fileOf(message);
  const { path, isThere, running } = useMessageFile({ message, place });
  const { source, findAgain } = usePictureSource(message.channel, media, path, running?.metadata.automaticDownload);
  /** Older messages have the picture's name, but not its path on the server. */
  const isLost = !media && !path;
  const whole = sizeOf(message.content);
  const isComing = running?.type === 'download';
  const open = () => {
    if (source === null) return findAgain();
    const isInHistory = place === 'history' || place === 'merged';
    const size = pictureWindow(whole, isInHistory ? LEAST_BESIDE_HISTORY : LEAST_WINDOW);
    if (place !== 'favorites' && place !== 'favorite')
      return void WindowManager.open('image', { url: source ?? '', name, list: [], message, ...size });
    const list = [{ url: source ?? '', name: String(Date.now()), width: whole.width, height: whole.height }];
    const input = { list, defaultShowUrl: source ?? '', showDownIcon: place === 'favorites' };
    void WindowManager.open('previewImage', { ...input, ...size });
  };
  return (
    <div className="photo-card">
      <button type="button" disabled={source === undefined || isLost} style={sizeInCard(whole)} onClick={open}>
        {source && <Picture key={source} source={source} name={name} onError={() => void isThere()} />}
        {source === undefined && <Spin />}
        {source === null && (isLost ? getFileShowName(name, 40) || text('image') : text('loadFailedRetry'))}
      </button>
      {running?.type === 'upload' && <TransferRing task={running} />}
      {source !== undefined && isComing && <Spin size="small" />}
      {source !== undefined && !running && !path && !isLost && place === 'conversation' && (
        <DownloadButton message={message} />
      )}
    </div>
  );
}

import { drawable } from '../../../desktop/page';
import { getChannelVideoCover } from '../../services/transfers';
import { useLoaded } from '../../services/useLoaded';
import { fileAddress } from '../../services/utils/files';
import { WindowManager } from '../../services/windowManager';
import { useText } from '../../texts';
import type { CardProps } from './card';
import { sizeInCard, UNKNOWN_SIZE } from './mediaSize';
import { downloadFile, useMessageFile } from './messageFile';
import { TransferRing } from './TransferRing';
import './VideoCard.css';

function minutes(duration: number) {
  const seconds = Math.round(duration);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

export function VideoCard({ message, place }: CardProps<'media/video'>) {
  const text = useText();
  const { path, isThere, running, openFile } = useMessageFile({ message, place });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each message that is shown
  const cover = useLoaded(() => getChannelVideoCover({ ...message, localPath: path }), [message.id]);

  const isCopy = place === 'favorites' || place === 'favorite'; // it stays when the message is recalled
  const show = (localPath: string) =>
    void WindowManager.open('videoPlayer', { ...message, ...(isCopy && { id: '' }), localPath });
  const play = async () => {
    if (isCopy) await openFile(show);
    else if (path && (await isThere())) show(path);
    else downloadFile(message);
  };
  const { thumbnail, duration } = message.content;
  return (
    <div className="video-card" style={sizeInCard(thumbnail?.width ? thumbnail : UNKNOWN_SIZE)}>
      {cover && <img src={drawable(fileAddress(cover))} alt="" decoding="async" />}
      {running ? (
        <TransferRing task={running} />
      ) : (
        <button type="button" aria-label={`${text('open')} ${text('video')}`} onClick={() => void play()}>
          <svg viewBox="0 0 40 40" aria-hidden="true">
            <path d={path ? 'M16 12l12 8-12 8z' : 'M20 11v13M14.5 18.5 20 24l5.5-5.5M13 28.5h14'} />
          </svg>
        </button>
      )}
      {duration > 0 && <time>{minutes(duration)}</time>}
    </div>
  );
}

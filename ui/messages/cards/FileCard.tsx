import { openDialog } from '../../services/dialogs';
import { getFileShowName, transferFileSize } from '../../services/utils/files';
import { FilePicture } from '../../widgets/FilePicture';
import { HighlightText } from '../../widgets/HighlightText';
import type { CardProps } from './card';
import { DownloadButton } from './DownloadButton';
import { fileOf, openItem, useMessageFile } from './messageFile';
import { TransferRing } from './TransferRing';
import './cardFrame.css';
import './FileCard.css';

const WITH_BUTTON = ['conversation', 'history', 'merged', 'quote'];

export function FileCard({ message, place, keyword }: CardProps<'file/regular-file'>) {
  const { path, isThere, running, openFile } = useMessageFile({ message, place });
  const { name, size, kind } = fileOf(message);
  const open = async () => {
    if (place === 'favorites' || place === 'favorite') await openFile(openItem);
    else if (path && (await isThere())) openItem(path);
    else await openDialog('receiveFile', { message: { ...message, localPath: undefined } });
  };
  return (
    <div className="file-card">
      <button type="button" className="card-frame file-card-body" title={name} onClick={() => void open()}>
        <span>
          <HighlightText text={getFileShowName(name, 58) ?? ''} keyword={keyword} onlyFirst={false} />
          {size > 0 && <small>{transferFileSize(size)}</small>}
        </span>
        <FilePicture kind={kind} />
      </button>
      {running && <TransferRing task={running} />}
      {!running && !path && WITH_BUTTON.includes(place) && <DownloadButton message={message} />}
    </div>
  );
}

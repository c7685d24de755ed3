import { useEffect, useState } from 'react';
import { isUnderWay, type TransferTask } from '../../../shared/records';
import { SaveToComputerIcon } from '../../icons';
import { alertManager } from '../../services/alertManager';
import { useLiveValue } from '../../services/live';
import { uploadDownloadManager } from '../../services/transfers';
import { useText } from '../../texts';
import { PopModal } from '../../widgets/PopModal';
import { BarButton } from '../BarButton';
import { FileTransferPanel, isListed } from './FileTransferPanel';

/**
 * Opens the list of transfers and counts those under way. The list also opens by itself when a transfer begins or ends
 * that the user has asked for.
 */
export function FileTransferButton() {
  const text = useText();
  const title = text('fileTransfer');
  const [isOpen, setOpen] = useState(false);
  const count = useLiveValue(uploadDownloadManager.tasks).filter(task => isListed(task) && isUnderWay(task)).length;
  useEffect(() => {
    // The click that begins a transfer is outside the panel and so closes it: it opens after that.
    const show = ({ metadata }: TransferTask) => metadata.automaticDownload || setTimeout(() => setOpen(true));
    const warn = ({ error, metadata }: TransferTask) =>
      error === 'notAllowed' &&
      alertManager.alert(text('downloadFolderNotFound') + metadata.dir, 'warning', { timeout: 5000 });
    const ends = [
      uploadDownloadManager.on('task-added', show),
      uploadDownloadManager.on('task-complete', show),
      uploadDownloadManager.on('task-failed', warn),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [text]);
  useEffect(() => {
    if (!isOpen) return undefined;
    const close = () => setOpen(false); // it lies over the beginning of what one writes in the composer
    document.addEventListener('input', close);
    return () => document.removeEventListener('input', close);
  }, [isOpen]);
  return (
    <div className="transfers">
      <BarButton
        label={title}
        aria-label={title}
        aria-expanded={isOpen}
        picture={<SaveToComputerIcon width={24} height={24} color="--Ic11" />}
        count={count}
        onClick={() => setOpen(!isOpen)}
      />
      <PopModal isOpen={isOpen} modalClose={() => setOpen(false)}>
        <FileTransferPanel close={() => setOpen(false)} />
      </PopModal>
    </div>
  );
}

import { Badge, Button } from 'antd';
import { useEffect, useState } from 'react';
import type { TransferTask } from '../../../shared/records';
import { SaveToComputerIcon } from '../../icons';
import { alertManager } from '../../services/alertManager';
import { useLiveValue } from '../../services/live';
import { isUnderWay, uploadDownloadManager } from '../../services/transfers';
import { useText } from '../../texts';
import { PopModal } from '../../widgets/PopModal';
import { FileTransferPanel, isListed } from './FileTransferPanel';

/** Opens the list of transfers, which opens by itself for what the user has begun, and counts those under way. */
export function FileTransferButton() {
  const text = useText();
  const [isOpen, setOpen] = useState(false);
  const count = useLiveValue(uploadDownloadManager.tasks).filter(task => isListed(task) && isUnderWay(task)).length;
  useEffect(() => {
    const show = ({ metadata }: TransferTask) => metadata.automaticDownload || setOpen(true);
    const warn = ({ error, metadata }: TransferTask) =>
      error === 'notAllowed' && alertManager.alert(text('donwloadEnoent') + metadata.dir, 'warning', { timeout: 5000 });
    const ends = [
      uploadDownloadManager.on('task-added', show),
      uploadDownloadManager.on('task-complete', show),
      uploadDownloadManager.on('task-failed', warn),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, [text]);
  return (
    // biome-ignore lint/a11y: a click here is none outside the panel
    <div className="transfers" onClick={event => event.stopPropagation()}>
      <Badge count={count} size="small" color="var(--Th01)">
        <Button
          type="text"
          title={text('fileTransfer')}
          aria-label={text('fileTransfer')}
          aria-expanded={isOpen}
          icon={<SaveToComputerIcon width={20} height={20} color="--Ic11" />}
          onClick={() => setOpen(!isOpen)}
        />
      </Badge>
      <PopModal isOpen={isOpen} modalClose={() => setOpen(false)}>
        <FileTransferPanel close={() => setOpen(false)} />
      </PopModal>
    </div>
  );
}

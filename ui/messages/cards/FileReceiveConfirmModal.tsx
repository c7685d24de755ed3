import { Button, Progress } from 'antd';
import { useEffect, useState } from 'react';
import type { DialogProps } from '../../services/dialogs';
import { getFileShowName, transferFileSize } from '../../services/utils/files';
import { useText } from '../../texts';
import { Dialog } from '../../widgets/Dialog';
import { FilePicture } from '../../widgets/FilePicture';
import { downloadFile, type FileMessage, fileOf, useMessageFile } from './messageFile';
import './FileReceiveConfirmModal.css';

/** Offers to download a file. Once it is there, the dialog closes or offers to open it. */
export function FileReceiveConfirmModal({ input, close }: DialogProps<'receiveFile'>) {
  const text = useText();
  const message = input.message as FileMessage;
  const { path, running } = useMessageFile({ message, place: 'quote' });
  const [isAsked, setAsked] = useState(Boolean(running));
  const { name, size, kind } = fileOf(message);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the path decides
  useEffect(() => {
    if (isAsked && path && !input.isToBeOpened) close();
  }, [path]);
  const canOpen = Boolean(path && input.isToBeOpened);
  const receive = () => {
    if (canOpen) return close(path);
    setAsked(true);
    downloadFile(message);
  };
  return (
    <Dialog open label={name} footer={null} width={320} onCancel={() => close()}>
      <div className="file-receive">
        <FilePicture kind={kind} />
        <strong title={name}>{getFileShowName(name, 58)}</strong>
        {size > 0 && <p>{text('fileSize', { size: transferFileSize(size) })}</p>}
        {running && <Progress percent={Math.floor(running.progress * 100)} showInfo={false} />}
        <Button type="primary" loading={Boolean(running)} onClick={receive}>
          {text(running ? 'downloading' : canOpen ? 'open' : 'downloadFile')}
        </Button>
      </div>
    </Dialog>
  );
}

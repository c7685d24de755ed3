import { Button, Progress, Tooltip } from 'antd';
import { memo } from 'react';
import { isUnderWay, type TransferTask, transferApps } from '../../../shared/records';
import { CloseWindowIcon } from '../../icons';
import { useLiveValue } from '../../services/live';
import { useOwnText as useServiceText } from '../../services/texts';
import { uploadDownloadManager } from '../../services/transfers';
import { drivePicture, getFileCategory, getFileShowName, joinPath, transferFileSize } from '../../services/utils/files';
import { WindowManager } from '../../services/windowManager';
import { useText } from '../../texts';
import { CloseButton } from '../../widgets/CloseButton';
import { FilePicture } from '../../widgets/FilePicture';
import { IconButton } from '../../widgets/IconButton';
import { FaceText } from '../../widgets/ListFaces';
import { useOwnText } from '../texts';
import './FileTransferPanel.css';

/** Uploads into conversations aren't listed here: their messages show the progress. */
export const isListed = ({ type, app }: TransferTask) => type === 'download' || app !== transferApps.chat;

/** The folder that a file comes from or goes to, as the user sees it. */
const placeOf = ({ type, metadata: { dir, path = '' } }: TransferTask) =>
  type === 'download' ? dir : path.slice(0, path.lastIndexOf('/')) || '/';

function StateText({ task: { type, state, speed, progress, file, error } }: { task: TransferTask }) {
  const text = useText();
  const serviceText = useServiceText();
  const isUpload = type === 'upload';
  const isOut = state === 'doing' && progress === 1; // only the server's word is missing
  switch (isOut ? 'start' : state) {
    case 'waiting':
      return `${text(isUpload ? 'waitForUpload' : 'waitForDownload')}...`;
    case 'start':
      return isUpload ? `${text('uploading')}...` : text('downloading');
    case 'doing':
      return `${transferFileSize(progress * file.size)} / ${transferFileSize(file.size)} · ${transferFileSize(speed)}/s`;
    case 'finish':
      return transferFileSize(file.size);
    case 'abort':
      return text('canceled');
    case 'fail':
      return <em>{serviceText(error ?? 'refused')}</em>;
  }
}

const TransferRow = memo(({ task }: { task: TransferTask }) => {
  const text = useText();
  const { id, type, app, state, file, metadata, progress, savedFileName } = task;
  const name = savedFileName ?? file.name;
  const action = (label: string, run: () => void) => (
    <Button type="link" size="small" aria-label={`${label} ${name}`} onClick={run}>
      {label}
    </Button>
  );
  return (
    <li>
      <FilePicture kind={app === transferApps.chat ? getFileCategory(name) : drivePicture(name, file.type)} />
      <div>
        <Tooltip title={name}>
          <strong>{getFileShowName(name, 26)}</strong>
        </Tooltip>
        <p className="transfer-place" title={placeOf(task)}>
          {type === 'upload' ? '↑' : '↓'}
          <span>
            <bdi>{placeOf(task)}</bdi>
          </span>
        </p>
        {isUnderWay(task) && <Progress percent={Math.round(progress * 100)} size="small" status="normal" />}
        <p>
          <StateText task={task} />
        </p>
      </div>
      <nav>
        {state === 'finish' && type === 'download' && (
          <>
            {action(text('open'), () => WindowManager.openItem(joinPath(metadata.dir, name)))}
            {action(text('openFolder'), () => WindowManager.openFolder(metadata.dir ?? '', name))}
          </>
        )}
        {state === 'fail' && action(text('retry'), () => uploadDownloadManager.restart(id))}
        {isUnderWay(task) ? (
          action(text('cancel'), () => uploadDownloadManager.abort(id))
        ) : (
          <IconButton
            isSmall
            Icon={CloseWindowIcon}
            color="--Ic05"
            title={text('remove')}
            aria-label={`${text('remove')} ${name}`}
            onClick={() => uploadDownloadManager.remove(id)}
          />
        )}
      </nav>
    </li>
  );
});

/** All downloads, and uploads into the cloud drive, the newest first. */
export function FileTransferPanel({ close }: { close(): void }) {
  const text = useText();
  const ownText = useOwnText();
  const tasks = useLiveValue(uploadDownloadManager.tasks).filter(isListed);
  return (
    <section className="transfer-panel" aria-label={text('fileTransfer')}>
      <header>
        <h2>{text('fileTransfer')}</h2>
        {tasks.length > 0 && (
          <Button type="link" size="small" onClick={() => uploadDownloadManager.removeAll()}>
            {text('clearAll')}
          </Button>
        )}
        <CloseButton onClick={close} />
      </header>
      {tasks.length ? (
        <ul>
          {tasks.map(task => (
            <TransferRow key={task.id} task={task} />
          ))}
        </ul>
      ) : (
        <FaceText text={ownText('noTransfers')} />
      )}
    </section>
  );
}

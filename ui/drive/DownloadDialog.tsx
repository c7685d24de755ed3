import { Button, Input } from 'antd';
import { desktop } from '../../desktop/page';
import { alertManager } from '../services/alertManager';
import type { DialogProps } from '../services/dialogs';
import { getCloudDiskDownloadFullDir, setMyLocalTenantConfig, useSession } from '../services/session';
import { drivePicture, transferFileSize } from '../services/utils/files';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { FilePicture } from '../widgets/FilePicture';
import './dialogs.css';

/** Shows the files that will be downloaded, and the folder for all downloads, which can be changed. */
export function DownloadDialog({ input: { files }, close }: DialogProps<'downloadFiles'>) {
  const text = useText();
  const folder = useSession(({ config }) => config.downloadDir) ?? '';
  const names = files.map(({ name }) => name).join(' / ');

  const change = async () => {
    const chosen = await desktop.call('chooseFolder', { title: text('storagePath'), folder });
    if (chosen) setMyLocalTenantConfig('downloadDir', chosen);
  };
  const confirm = () =>
    folder ? close(getCloudDiskDownloadFullDir()) : alertManager.alert(text('chooseStoragePath'), 'warning');
  return (
    <DialogBox title={text('storagePath')} confirmTitle={text('download')} onConfirm={confirm} onClose={() => close()}>
      <div className="download-files">
        <FilePicture kind={drivePicture(files[0]?.name ?? '', files[0]?.type)} />
        <p title={names}>{names}</p>
        <small>{transferFileSize(files.reduce((sum, { size }) => sum + size, 0))}</small>
      </div>
      <div className="download-folder">
        <span>{text('storagePath')}:</span>
        <Input readOnly value={folder} title={folder} aria-label={text('storagePath')} onPressEnter={confirm} />
        <Button aria-label={text('changeFolder')} title={text('changeFolder')} onClick={() => void change()}>
          ...
        </Button>
      </div>
      <p className="dialog-remark">{text('sameAsStoragePath')}</p>
    </DialogBox>
  );
}

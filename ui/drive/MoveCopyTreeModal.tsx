import { useState } from 'react';
import type { DialogProps } from '../services/dialogs';
import { VolumeApi } from '../services/servers';
import { Toast } from '../services/toast';
import { folderPermissions } from '../store/drivePermissions';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { useWork } from '../widgets/useWork';
import { type DriveTreeNode, VolumeTree } from './VolumeTree';

const texts = {
  move: { title: 'moveTo', refusal: 'movePermissionDenied' },
  copy: { title: 'copyTo', refusal: 'copyPermissionDenied' },
} as const;

/** Lets the user choose a folder to move or copy entries to. Folders without the right to write aren't accepted. */
export function MoveCopyTreeModal({ input: { operation, hidden }, close }: DialogProps<'chooseDriveFolder'>) {
  const text = useText();
  const [target, setTarget] = useState<DriveTreeNode>();
  const { title, refusal } = texts[operation];

  const choose = async (node: DriveTreeNode, item: NonNullable<DriveTreeNode['item']>) => {
    const { volume, path, isPrivate } = node;
    // The list of disks doesn't say what others may do there, but the top folder of each does.
    const top = path === '/' && !isPrivate && VolumeApi.getVolumeFolderOrFile(volume, path).catch(() => item);
    // In the user's own volume everything is allowed, whoever has made a folder.
    if (isPrivate || (await folderPermissions((await top) || item, volume)).canWrite) close({ volume, path });
    else Toast.showTextWithKey(refusal);
  };
  const [isWorking, confirm] = useWork(() =>
    target?.item ? choose(target, target.item) : Toast.showTextWithKey('chooseTargetFolder'),
  );
  return (
    <DialogBox title={text(title)} isWorking={isWorking} onConfirm={() => void confirm()} onClose={() => close()}>
      <VolumeTree hidden={hidden} onChoose={setTarget} />
    </DialogBox>
  );
}

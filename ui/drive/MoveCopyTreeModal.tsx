import { useState } from 'react';
import type { DialogProps } from '../services/dialogs';
import { Toast } from '../services/toast';
import { folderPermissions } from '../store/drivePermissions';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { type DriveTreeNode, VolumeTree } from './VolumeTree';

const texts = {
  move: { title: 'moveTo', refusal: 'mvToPermissionDeniedError' },
  copy: { title: 'copyTo', refusal: 'copyToPermissionDeniedError' },
} as const;

/** Asks where entries shall go, and takes only what the user may write into. */
export function MoveCopyTreeModal({ input: { operation, hidden }, close }: DialogProps<'chooseDriveFolder'>) {
  const text = useText();
  const [target, setTarget] = useState<DriveTreeNode>();
  const [isWorking, setWorking] = useState(false);
  const { title, refusal } = texts[operation];

  const confirm = async () => {
    if (!target?.item) return Toast.showTextWithKey('chooseTargetDirTip');
    setWorking(true);
    const { canWrite } = await folderPermissions(target.item, target.volume);
    setWorking(false);
    if (canWrite) close({ volume: target.volume, path: target.path });
    else Toast.showTextWithKey(refusal);
  };
  return (
    <DialogBox title={text(title)} isWorking={isWorking} onConfirm={() => void confirm()} onClose={() => close()}>
      <VolumeTree hidden={hidden} onChoose={setTarget} />
    </DialogBox>
  );
}

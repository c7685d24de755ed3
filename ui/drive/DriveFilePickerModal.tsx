import { useState } from 'react';
import { alertManager } from '../services/alertManager';
import type { DialogProps } from '../services/dialogs';
import { tellTooLarge } from '../services/transfers';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { type DriveTreeNode, VolumeTree } from './VolumeTree';

/** Lets the user choose one file of the drive. */
export function DriveFilePickerModal({ input: { title, sizeLimit }, close }: DialogProps<'chooseDriveFile'>) {
  const text = useText();
  const [chosen, setChosen] = useState<DriveTreeNode>();
  const confirm = () => {
    if (chosen?.item?.type !== 'regular') return alertManager.alert(text('selectFileToSend'), 'warning');
    const { volume, path, title: name } = chosen;
    const { size = 0 } = chosen.item;
    if (size > (sizeLimit ?? Number.POSITIVE_INFINITY)) return tellTooLarge();
    close({ volume, path, name, size });
  };
  return (
    <DialogBox title={title} onConfirm={confirm} onClose={() => close()}>
      <VolumeTree hasFiles onChoose={setChosen} />
    </DialogBox>
  );
}

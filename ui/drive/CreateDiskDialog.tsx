import { Input } from 'antd';
import { useId, useState } from 'react';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';
import { VolumeApi } from '../services/servers';
import { Toast } from '../services/toast';
import { useAppDispatch } from '../store';
import { loadVolume } from '../store/driveActions';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { checkName } from './NameBox';
import './dialogs.css';

/** Asks for the name of a new shared disk, and has it made. */
export function CreateDiskDialog({ onClose }: { onClose(): void }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const id = useId();
  const [name, setName] = useState('');
  const [isWorking, setWorking] = useState(false);

  const create = async () => {
    const fault = checkName(name);
    if (fault) return Toast.showTextWithKey(fault);
    setWorking(true);
    try {
      await VolumeApi.createSharedDisk(name.trim());
      onClose();
      await dispatch(loadVolume());
    } catch (error) {
      logger.error('createSharedDisk', error);
      alertManager.alert(text('createDiskFailed'), 'warning');
      setWorking(false);
    }
  };
  return (
    <DialogBox title={text('diskSettings')} isWorking={isWorking} onConfirm={() => void create()} onClose={onClose}>
      <div className="disk-name">
        <label htmlFor={id}>{text('diskNameLabel')}</label>
        <Input
          id={id}
          autoFocus
          value={name}
          onChange={event => setName(event.target.value)}
          onPressEnter={({ nativeEvent }) => nativeEvent.isComposing || void create()}
        />
      </div>
      <p className="dialog-remark">{text('createDiskRemark')}</p>
    </DialogBox>
  );
}

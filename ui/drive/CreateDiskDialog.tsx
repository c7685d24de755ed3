import { Input } from 'antd';
import { useId, useState } from 'react';
import { alertManager } from '../services/alertManager';
import { logger } from '../services/logger';
import { Toast } from '../services/toast';
import { useAppDispatch } from '../store';
import { loadVolume } from '../store/driveActions';
import { useText } from '../texts';
import { DialogBox } from '../widgets/DialogBox';
import { useWork } from '../widgets/useWork';
import { checkName } from './NameBox';
import { createDisk } from './operations';
import './dialogs.css';

/** Asks for the name of a new shared disk and creates it. */
export function CreateDiskDialog({ onClose }: { onClose(): void }) {
  const text = useText();
  const dispatch = useAppDispatch();
  const id = useId();
  const [name, setName] = useState('');

  const make = async () => {
    try {
      await dispatch(createDisk(name.trim()));
      onClose();
      await dispatch(loadVolume());
    } catch (error) {
      logger.error('createSharedDisk', error);
      alertManager.alert(text('createDiskFailed'), 'warning');
    }
  };
  const [isWorking, create] = useWork(() => {
    const fault = checkName(name);
    return fault ? Toast.showTextWithKey(fault) : make();
  });
  return (
    <DialogBox title={text('diskSettings')} isWorking={isWorking} onConfirm={() => void create()} onClose={onClose}>
      <div className="disk-name">
        <label htmlFor={id}>{text('diskNameLabel')}</label>
        <Input
          id={id}
          value={name}
          onChange={event => setName(event.target.value)}
          onPressEnter={({ nativeEvent }) => nativeEvent.isComposing || void create()}
        />
      </div>
      <p className="dialog-remark">{text('createDiskRemark')}</p>
    </DialogBox>
  );
}

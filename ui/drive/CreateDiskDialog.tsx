import { Input, type InputRef } from 'antd';
import { useId, useRef, useState } from 'react';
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
  const field = useRef<InputRef>(null);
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
    if (!fault) return make();
    field.current?.focus(); // a click on the button has taken the keyboard from there
    return Toast.showTextWithKey(fault);
  });
  return (
    <DialogBox title={text('diskSettings')} isWorking={isWorking} onConfirm={() => void create()} onClose={onClose}>
      <div className="disk-name">
        <label htmlFor={id}>{text('diskNameLabel')}</label>
        <Input
          ref={field}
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

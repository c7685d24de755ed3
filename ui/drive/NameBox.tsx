import { Button, Input, type InputRef } from 'antd';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { Toast } from '../services/toast';
import { useAppDispatch } from '../store';
import { type MessageKey, useText } from '../texts';
import { FilePicture } from '../widgets/FilePicture';
import { useFocusReturn } from '../widgets/useFocusReturn';
import { useWork } from '../widgets/useWork';

/** Why a name can't be given, if it can't. */
export function checkName(name: string): MessageKey | undefined {
  if (!name.trim()) return 'nameRequired';
  return /^\.|[\\/:*?"<>|&#]/.test(name.trim()) ? 'nameInvalidTip' : undefined;
}

interface NameRowProps {
  /** Of its picture. */
  kind: string;
  name: string;
  /** A file keeps its ending unless the user changes it too. */
  isFile?: boolean;
  onConfirm(name: string): Promise<void>;
}

/** Asks for a name above the rows: among them it would go out of view, and with it the way out. */
export function NameRow({ kind, name, isFile, onConfirm }: NameRowProps) {
  const text = useText();
  const dispatch = useAppDispatch();
  const [typed, setTyped] = useState(name);
  const box = useRef<InputRef>(null);
  useFocusReturn();
  useEffect(() => {
    const point = isFile ? name.lastIndexOf('.') : -1;
    box.current?.focus({ preventScroll: true });
    box.current?.setSelectionRange(0, point > 0 ? point : name.length);
  }, [name, isFile]);

  const cancel = () => dispatch({ type: 'CANCEL_RENAME' });
  const [isWorking, confirm] = useWork(() => {
    const fault = checkName(typed);
    return fault ? Toast.showTextWithKey(fault) : onConfirm(typed.trim());
  });
  const press = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault(); // or Escape closes the window
    if (event.key === 'Enter') void confirm();
    else cancel();
  };
  return (
    <div className="drive-row name-box">
      <span className="drive-picture">
        <FilePicture kind={kind} />
      </span>
      <Input
        ref={box}
        value={typed}
        maxLength={40}
        aria-label={text('name')}
        onChange={event => setTyped(event.target.value)}
        onKeyDown={press}
      />
      <Button type="primary" loading={isWorking} onClick={() => void confirm()}>
        {text('sure')}
      </Button>
      <Button onClick={cancel}>{text('cancel')}</Button>
    </div>
  );
}

import { useState } from 'react';
import type { DialogProps } from '../services/dialogs';
import { useText } from '../texts';
import { AlertView, AlertViewV1 } from '../widgets/AlertView';

export function ConfirmDialog({ input: { alertType, work, isConfirmSafer, ...texts }, close }: DialogProps<'confirm'>) {
  const text = useText();
  const [isWorking, setWorking] = useState(false);
  const confirm = async () => {
    setWorking(true);
    try {
      if ((await work?.()) === false) setWorking(false);
      else close(true);
    } catch (error) {
      close();
      throw error;
    }
  };
  const props = {
    confirmTitle: text('sure'),
    cancelTitle: text('cancel'),
    ...texts,
    isOpen: true,
    confirmLoading: isWorking,
    onCancel: () => close(),
    onConfirm: () => void confirm(),
    ...(isConfirmSafer && { onEscape: () => void confirm() }),
  };
  return alertType ? <AlertViewV1 {...props} alertType={alertType} /> : <AlertView {...props} />;
}

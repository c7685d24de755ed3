import type { DialogProps } from '../services/dialogs';
import { useText } from '../texts';
import { AlertView, MarkedAlertView } from '../widgets/AlertView';
import { useWork } from '../widgets/useWork';

export function ConfirmDialog({ input: { alertType, work, isConfirmSafer, ...texts }, close }: DialogProps<'confirm'>) {
  const text = useText();
  const [isWorking, confirm] = useWork(async () => {
    try {
      if ((await work?.()) !== false) close(true);
    } catch (error) {
      close();
      throw error;
    }
  });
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
  return alertType ? <MarkedAlertView {...props} alertType={alertType} /> : <AlertView {...props} />;
}

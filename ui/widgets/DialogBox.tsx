import type { PointerEvent, ReactNode } from 'react';
import { Dialog } from './Dialog';

interface DialogBoxProps {
  title: ReactNode;
  /** In pixels. */
  width?: number;
  /** "OK" if missing. */
  confirmTitle?: string;
  isConfirmDisabled?: boolean;
  /** The confirm button shows that it is busy. */
  isWorking?: boolean;
  onConfirm(): void;
  /** Called by the cancel button, Escape, or a click beside the dialog. */
  onClose(): void;
  /** Clicks beside the dialog don't close it. */
  isKept?: boolean;
  className?: string;
  children?: ReactNode;
}

const between = (least: number, value: number, most: number) => Math.min(Math.max(least, value), most);

/** Moves the dialog while the user drags it by its title, but not out of the window. */
function moveDialog({ currentTarget: title, clientX, clientY, pointerId }: PointerEvent<HTMLElement>) {
  const dialog = title.closest<HTMLElement>('[role=dialog]');
  if (!dialog) return;
  const [x = 0, y = 0] = dialog.style.translate.split(' ').map(length => Number.parseFloat(length) || 0);
  const { left, right, top, bottom } = dialog.getBoundingClientRect();
  title.setPointerCapture(pointerId);
  title.onpointermove = move => {
    const across = between(-left, move.clientX - clientX, innerWidth - right);
    const down = between(-top, move.clientY - clientY, innerHeight - bottom);
    dialog.style.translate = `${x + across}px ${y + down}px`;
  };
  title.onlostpointercapture = () => {
    title.onpointermove = null;
  };
}

/** A dialog with a title, a confirm and a cancel button. Its owner draws it only while it is open. */
export const DialogBox = ({
  title,
  width = 440,
  confirmTitle,
  isConfirmDisabled,
  isWorking,
  onConfirm,
  onClose,
  isKept,
  className,
  children,
}: DialogBoxProps) => (
  <Dialog
    open
    closable={false}
    mask={{ closable: !isKept }}
    title={
      <div onPointerDown={moveDialog} style={{ cursor: 'move', userSelect: 'none' }}>
        {title}
      </div>
    }
    width={width}
    className={className}
    okText={confirmTitle}
    okButtonProps={{ disabled: isConfirmDisabled }}
    confirmLoading={isWorking}
    onOk={onConfirm}
    onCancel={onClose}
  >
    {children}
  </Dialog>
);

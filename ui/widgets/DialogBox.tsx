import type { PointerEvent, ReactNode } from 'react';
import { Dialog } from './Dialog';

interface DialogBoxProps {
  title: ReactNode;
  /** In pixels. */
  width?: number;
  /** "OK" where nothing is said. */
  confirmTitle?: string;
  isConfirmDisabled?: boolean;
  /** The confirm button is busy. */
  isWorking?: boolean;
  onConfirm(): void;
  /** By the cancel button, Escape, or a click beside the dialog. */
  onClose(): void;
  /** Clicks beside it do nothing. */
  isKept?: boolean;
  className?: string;
  children?: ReactNode;
}

const between = (least: number, value: number, most: number) => Math.min(Math.max(least, value), most);

/** Lets the dialog follow the pointer that has taken it by its title, as far as the window goes. */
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

/** A dialog with a title, and with what to do at its end. Its owner draws it as long as it is open. */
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

import { Modal } from 'antd';
import type { ReactNode } from 'react';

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
  // biome-ignore lint/a11y: clicks come here through the component tree, and must not close the pop-ups of the page below
  <div onClick={event => event.stopPropagation()}>
    <Modal
      open
      centered
      closable={false}
      mask={{ closable: !isKept }}
      title={title}
      width={width}
      className={className}
      okText={confirmTitle}
      okButtonProps={{ disabled: isConfirmDisabled }}
      confirmLoading={isWorking}
      onOk={onConfirm}
      onCancel={onClose}
    >
      {children}
    </Modal>
  </div>
);

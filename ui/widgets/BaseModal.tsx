import type { KeyboardEvent, ReactNode } from 'react';
import { Dialog } from './Dialog';
import './BaseModal.css';

interface BaseModalProps {
  isOpen: boolean;
  onAfterOpen?: () => void;
  /** Called when Escape is pressed while this dialog is the topmost thing. */
  onEscape?: () => void;
  /** Every key press inside the dialog. */
  onKeyDown?: (event: KeyboardEvent) => void;
  className?: string;
  /** The dialog's name for screen readers; not drawn. */
  contentLabel?: string;
  describedBy?: string;
  children?: ReactNode;
}

/**
 * The frame of every dialog that draws its own title, as large as its content. It never closes by itself: its owner has
 * to set `isOpen` to false.
 */
export const BaseModal = ({
  isOpen,
  onAfterOpen,
  onEscape,
  onKeyDown,
  className,
  contentLabel = '',
  describedBy,
  children,
}: BaseModalProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the box itself draws nothing
  <div className="base-modal-center-view" onKeyDown={onKeyDown}>
    <Dialog
      label={contentLabel}
      describedBy={describedBy}
      open={isOpen}
      afterOpenChange={isNowOpen => isNowOpen && onAfterOpen?.()}
      onCancel={onEscape}
      mask={{ closable: false }}
      closable={false}
      destroyOnHidden
      footer={null}
      width={{ xs: 'fit-content' }}
      className={className}
      rootClassName="base-modal-portal"
      classNames={{ wrapper: 'base-modal-overlay', container: 'base-modal-box' }}
    >
      <div className="base-modal-content">{children}</div>
    </Dialog>
  </div>
);

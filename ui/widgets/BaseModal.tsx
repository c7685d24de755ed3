import { Modal } from 'antd';
import type { KeyboardEvent, ReactNode } from 'react';
import { useFocusReturn } from './useFocusReturn';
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
  children?: ReactNode;
}

/** There only while the dialog is open. */
function Content({ label, children }: { label: string; children: ReactNode }) {
  useFocusReturn();
  return (
    // The kit gives no way to name a dialog that has no title of its own.
    <div
      className="base-modal-content"
      ref={content => content?.closest('[role="dialog"]')?.setAttribute('aria-label', label)}
    >
      {children}
    </div>
  );
}

/** The frame of every dialog, as large as its content. It never closes by itself: its owner takes `isOpen` away. */
export function BaseModal({
  isOpen,
  onAfterOpen,
  onEscape,
  onKeyDown,
  className,
  contentLabel = '',
  children,
}: BaseModalProps) {
  return (
    // Clicks and keys of the dialog come here through the component tree, and clicks go no further: else they would close
    // the pop-ups of the page below.
    // biome-ignore lint/a11y/noStaticElementInteractions: the box itself draws nothing
    <div className="base-modal-center-view" onClick={event => event.stopPropagation()} onKeyDown={onKeyDown}>
      <Modal
        open={isOpen}
        afterOpenChange={isNowOpen => isNowOpen && onAfterOpen?.()}
        onCancel={onEscape}
        keyboard={Boolean(onEscape)}
        mask={{ closable: false }}
        centered
        closable={false}
        destroyOnHidden
        footer={null}
        width={{ xs: 'fit-content' }}
        transitionName="ant-fade" // lists measure themselves, and would be too short while a dialog grows
        className={className}
        rootClassName="base-modal-portal"
        classNames={{ wrapper: 'base-modal-overlay', container: 'base-modal-box' }}
      >
        <Content label={contentLabel}>{children}</Content>
      </Modal>
    </div>
  );
}

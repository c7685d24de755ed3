import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { useOutsidePress } from './useOutsidePress';
import './PopModal.css';

interface PopModalProps {
  isOpen: boolean;
  /** Called by a click anywhere else in the main frame, and by Escape. */
  modalClose?: () => void;
  className?: string;
  children?: ReactNode;
}

function Panel({ modalClose, className = '', children }: Omit<PopModalProps, 'isOpen'>) {
  const panel = useRef<HTMLDivElement>(null);
  const close = useEffectEvent(() => modalClose?.());
  useOutsidePress(panel, () => modalClose?.());
  useEffect(() => {
    const closeByKey = (event: KeyboardEvent) => {
      // A dialog or menu above the panel closes first.
      const above = (event.target as Element).closest('[role=dialog], [role=menu]');
      const isBeside = above && !above.contains(panel.current) && !panel.current?.contains(above);
      if (event.key !== 'Escape' || isBeside) return;
      event.preventDefault(); // otherwise Escape also closes the window
      close();
    };
    document.addEventListener('keydown', closeByKey);
    return () => document.removeEventListener('keydown', closeByKey);
  }, []);
  return (
    // It may lie in the bar that moves the window.
    <div ref={panel} data-no-drag className={`nrv-pop-modal ${className}`}>
      <div className="nrv-pop-modal-wraper">{children}</div>
    </div>
  );
}

/** A panel over the page, drawn only while it is open. Its owner places it and has to set `isOpen` to false. */
export const PopModal = ({ isOpen, ...panel }: PopModalProps) => isOpen && <Panel {...panel} />;

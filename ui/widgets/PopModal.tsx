import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { eventBus } from '../services/eventBus';

import './PopModal.css';

interface PopModalProps {
  isOpen: boolean;
  /** Called by a click anywhere else in the main frame, and by Escape. */
  modalClose?: () => void;
  className?: string;
  children?: ReactNode;
}

/** A panel over the page, drawn only while it is open. Its owner places it and takes `isOpen` away. */
export function PopModal({ isOpen, modalClose, className = '', children }: PopModalProps) {
  const panel = useRef<HTMLDivElement>(null);
  const close = useEffectEvent(() => modalClose?.());
  useEffect(() => {
    if (!isOpen) return;
    const closeByKey = (event: KeyboardEvent) => {
      // What lies above the panel closes first.
      const above = (event.target as Element).closest('[role=dialog], [role=menu]');
      const isBeside = above && !above.contains(panel.current) && !panel.current?.contains(above);
      if (event.key !== 'Escape' || isBeside) return;
      event.preventDefault(); // the window stays
      close();
    };
    const openedAt = performance.now();
    const endClicks = eventBus.addListener('wrapBoxOnClick', ({ timeStamp = openedAt }) => {
      // The click that has opened it comes here as well.
      if (timeStamp >= openedAt) close();
    });
    document.addEventListener('keydown', closeByKey);
    return () => {
      endClicks();
      document.removeEventListener('keydown', closeByKey);
    };
  }, [isOpen]);
  if (!isOpen) return null;
  return (
    // biome-ignore lint/a11y: a click inside is none outside
    <div ref={panel} className={`nrv-pop-modal ${className}`} onClick={event => event.stopPropagation()}>
      <div className="nrv-pop-modal-wraper">{children}</div>
    </div>
  );
}

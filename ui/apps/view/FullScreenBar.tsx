import { type RefObject, useEffect, useRef } from 'react';
import { wayBack } from '../../../desktop/page';
import { useOwnText } from '../texts';
import './FullScreenBar.css';

interface FullScreenBarProps {
  /** Whose page it is about. */
  holder: RefObject<HTMLElement | null>;
  url: string;
}

/**
 * Names the site of a page that fills the window, and leads back: the page could pass for the program otherwise. The
 * browser lets nothing but that page be clicked, so that the desktop looks for clicks here.
 */
export function FullScreenBar({ holder, url }: FullScreenBarProps) {
  const ownText = useOwnText();
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const follow = () => {
      bar.current?.togglePopover(false);
      // What is shown last lies above all else.
      if (document.fullscreenElement?.parentElement === holder.current) bar.current?.togglePopover(true);
    };
    document.addEventListener('fullscreenchange', follow);
    return () => document.removeEventListener('fullscreenchange', follow);
  }, [holder]);
  return (
    <div ref={bar} popover="manual" className="full-screen-bar" style={wayBack}>
      <strong>{URL.canParse(url) ? new URL(url).host : url}</strong>
      <span>{ownText('leaveFullScreen')}</span>
    </div>
  );
}

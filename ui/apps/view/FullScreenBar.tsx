import { type RefObject, useEffect, useRef } from 'react';
import { wayBack } from '../../../desktop/page';
import { useOwnText } from '../texts';
import './FullScreenBar.css';

interface FullScreenBarProps {
  /** The element that contains the page. */
  holder: RefObject<HTMLElement | null>;
  url: string;
}

/**
 * Shows the site of a page that fills the whole window, and a way back. Otherwise the page could pretend to be the
 * program. The browser only lets the page itself be clicked, so the desktop checks for clicks on this bar.
 */
export function FullScreenBar({ holder, url }: FullScreenBarProps) {
  const ownText = useOwnText();
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const follow = () => {
      bar.current?.togglePopover(false);
      // Shown again, because the last element that is shown is above all others.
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

/*
 * Draws the navigation bar above a web page: the buttons call the functions passed in, and the
 * title between them repeats as a tooltip for when it is cut off. Its only state is the time of
 * the last refresh, which limits how often that button works.
 */
import { useRef } from 'react';
import { WebBackIcon, WebCopyLinkIcon, WebForwardIcon, WebRefreshIcon } from '../../icons';
import { useText } from '../../texts';
import { IconButton } from '../../widgets/IconButton';
import { useOwnText } from '../texts';
import { PageToolStrip } from './PageToolStrip';
import './WebToolBar.css';

const BETWEEN_REFRESHES_MS = 1000;

interface WebToolBarProps {
  title: string;
  canBack: boolean;
  canForward: boolean;
  webPageGoBack(): void;
  webPageGoForward(): void;
  webPageRefresh(): void;
  copyCurrentUrl(): void;
}

export function WebToolBar({ title, canBack, canForward, ...page }: WebToolBarProps) {
  const text = useText();
  const ownText = useOwnText();
  // Negative infinity lets the first click through at any time.
  const refreshedAt = useRef(Number.NEGATIVE_INFINITY);
  const refresh = () => {
    // A click 400 ms after a refresh is dropped without moving the time, so one at 1000 ms works
    // again. Direct callers of webPageRefresh aren't limited.
    if (performance.now() - refreshedAt.current < BETWEEN_REFRESHES_MS) return;
    refreshedAt.current = performance.now();
    page.webPageRefresh();
  };
  return (
    <PageToolStrip className="web-tool-bar">
      <IconButton isSmall Icon={WebBackIcon} title={ownText('back')} disabled={!canBack} onClick={page.webPageGoBack} />
      <IconButton
        isSmall
        Icon={WebForwardIcon}
        title={ownText('forward')}
        disabled={!canForward}
        onClick={page.webPageGoForward}
      />
      <IconButton isSmall Icon={WebRefreshIcon} title={text('refresh')} onClick={refresh} />
      <h2 title={title}>{title}</h2>
      <IconButton isSmall Icon={WebCopyLinkIcon} title={text('copyUrl')} onClick={page.copyCurrentUrl} />
    </PageToolStrip>
  );
}

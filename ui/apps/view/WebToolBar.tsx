import { useRef } from 'react';
import { WebBackIcon, WebCopyLinkIcon, WebForwardIcon, WebRefreshIcon } from '../../icons';
import { useText } from '../../texts';
import { useAppsText } from '../texts';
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
  const ownText = useAppsText();
  const refreshedAt = useRef(Number.NEGATIVE_INFINITY);
  const refresh = () => {
    if (performance.now() - refreshedAt.current < BETWEEN_REFRESHES_MS) return;
    refreshedAt.current = performance.now();
    page.webPageRefresh();
  };
  return (
    <div className="tool-strip web-tool-bar">
      <button
        type="button"
        className="icon-button icon-button-small"
        title={ownText('back')}
        disabled={!canBack}
        onClick={page.webPageGoBack}
      >
        <WebBackIcon color={canBack ? '--Ic03' : '--Ic09'} isPointer={canBack} />
      </button>
      <button
        type="button"
        className="icon-button icon-button-small"
        title={ownText('forward')}
        disabled={!canForward}
        onClick={page.webPageGoForward}
      >
        <WebForwardIcon color={canForward ? '--Ic03' : '--Ic09'} isPointer={canForward} />
      </button>
      <button type="button" className="icon-button icon-button-small" title={ownText('refresh')} onClick={refresh}>
        <WebRefreshIcon color="--Ic03" />
      </button>
      <h2 title={title}>{title}</h2>
      <button
        type="button"
        className="icon-button icon-button-small"
        title={text('copy_url')}
        onClick={page.copyCurrentUrl}
      >
        <WebCopyLinkIcon color="--Ic03" />
      </button>
    </div>
  );
}

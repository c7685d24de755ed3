import { useRef } from 'react';
import { WebBackIcon, WebCopyLinkIcon, WebForwardIcon, WebRefreshIcon } from '../../icons';
import { useText } from '../../texts';
import { useAppsText } from '../texts';
import { ToolButton } from './ToolButton';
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
      <ToolButton Icon={WebBackIcon} name={ownText('back')} isOff={!canBack} run={page.webPageGoBack} />
      <ToolButton Icon={WebForwardIcon} name={ownText('forward')} isOff={!canForward} run={page.webPageGoForward} />
      <ToolButton Icon={WebRefreshIcon} name={ownText('refresh')} run={refresh} />
      <h2 title={title}>{title}</h2>
      <ToolButton Icon={WebCopyLinkIcon} name={text('copy_url')} run={page.copyCurrentUrl} />
    </div>
  );
}

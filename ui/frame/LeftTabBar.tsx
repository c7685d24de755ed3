import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import type { Enterprise } from '../../shared/records';
import { useSession } from '../services/session';
import { useAppDispatch } from '../store';
import { locateToMessage } from '../store/chat/goTo';
import { EnterpriseSwitcher } from '../widgets/EnterpriseSwitcher';
import { ErrorBoundary } from '../widgets/ErrorBoundary';
import { AssistantButton } from './AssistantButton';
import { LeftAvatar } from './LeftAvatar';
import { NavTabs } from './NavTabs';
import { FileTransferButton } from './transfers/FileTransferButton';
import { useBarWidth } from './useBarWidth';
import './LeftTabBar.css';

interface LeftTabBarProps {
  /** True while the user changes to another enterprise. */
  isDisabled: boolean;
  didSelectedEnterprise: (enterprise: Enterprise) => void;
}

/** The column at the window's left edge: the user, the tabs, the enterprises. */
export function LeftTabBar({ isDisabled, didSelectedEnterprise }: LeftTabBarProps) {
  const { isSlim, width, startDragging } = useBarWidth();
  const enterprises = useSession(session => session.profile?.enterprises);
  const current = useSession(session => session.enterprise?.id);
  const dispatch = useAppDispatch();
  // Another window asks to show a message in its conversation.
  useEffect(() => desktop.on('locateMessage', ({ msg }) => msg && dispatch(locateToMessage(msg))), [dispatch]);
  return (
    <nav
      className={`left-tab-bar ${isSlim ? '' : 'left-tab-bar-wide'} ${isDisabled ? 'left-tab-bar-disabled' : ''}`}
      style={{ width }}
      data-title-strip
    >
      <LeftAvatar />
      <AssistantButton />
      <ErrorBoundary fallback={null}>
        <NavTabs />
      </ErrorBoundary>
      <FileTransferButton />
      <ErrorBoundary fallback={null}>
        <EnterpriseSwitcher
          enterprises={enterprises ?? []}
          currentEnterprise={current ?? ''}
          width={width - 12}
          didSelectedEnterprise={didSelectedEnterprise}
        />
      </ErrorBoundary>
      <div className="left-tab-bar-edge" data-no-drag onPointerDown={startDragging} />
    </nav>
  );
}

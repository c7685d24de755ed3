import { useEffect } from 'react';
import { desktop } from '../../desktop/page';
import { useAppState } from '../store';
import { unreadTotal } from '../store/chat/unread';

/**
 * Tells the desktop how many unread things there are in conversations and apps; it shows the number on the program's
 * icon. This is a component of its own, so that nothing else is drawn again when the number changes.
 */
export function UnreadNumber() {
  const messages = useAppState(({ chat }) => unreadTotal(chat.channelList));
  const inApps = useAppState(state => Math.max(0, state.appCenter.totalAppBadge ?? 0));
  const total = messages + inApps;
  useEffect(() => desktop.tell('showUnreadNumber', total), [total]);
  return null;
}

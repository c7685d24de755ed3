import { createContext, type MouseEvent, type PropsWithChildren, useContext } from 'react';
import { alertManager } from '../../services/alertManager';
import { WindowManager } from '../../services/windowManager';
import { storedText } from '../../texts';

/** Whether the messages belong to a notice account. Their links open in a window of this program. */
export const InNoticeChannel = createContext(false);

/** A link in a message. Without an address, a click says that this program can't open it. */
export function WebLink({ url, children }: PropsWithChildren<{ url?: string }>) {
  const isNotice = useContext(InNoticeChannel);
  const viewLink = (event: MouseEvent) => {
    event.preventDefault();
    if (event.button > 1) return;
    if (!url) alertManager.alert(storedText('handleWithMobileApp') ?? '', 'warning');
    else if (isNotice) void WindowManager.open('linkView', { url });
    else WindowManager.openUrlByDefaultBrowser(url);
  };
  return (
    <a className="message-link" href={url ?? '#'} onClick={viewLink} onAuxClick={viewLink}>
      {children}
    </a>
  );
}

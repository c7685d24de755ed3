import { createContext, type MouseEvent, type PropsWithChildren, useContext } from 'react';
import { alertManager } from '../../services/alertManager';
import { WindowManager } from '../../services/windowManager';
import { storedText } from '../../texts';

/** Whether the messages around are those of a notice account: what they link to opens in a window of this program. */
export const InNoticeChannel = createContext(false);

/** A web address that somebody wrote; without one a click says that this program can't help. */
export function WebLink({ url, children }: PropsWithChildren<{ url?: string }>) {
  const isNotice = useContext(InNoticeChannel);
  const viewLink = (event: MouseEvent) => {
    event.preventDefault();
    if (event.button > 1) return;
    if (!url) alertManager.alert(storedText('handleWithMobileApp') ?? '', 'warning');
    else if (isNotice) void WindowManager.open('linkview', { url });
    else WindowManager.openUrlByDefaultBrowser(url);
  };
  return (
    <a className="message-link" href={url ?? '#'} onClick={viewLink} onAuxClick={viewLink}>
      {children}
    </a>
  );
}

import { basename } from 'node:path';
import type { HostedDownload } from '../../shared/records';
import type { DesktopWindow } from '../types';
import type { Session } from './devTools';

/** Of a file that is there sooner, only the end is told. */
const SHORT_MS = 1000;
/** For each file the browser asks for a place over the whole window: a page could go on giving files without end. */
const MOST_A_MINUTE = 30;

/**
 * Tells what becomes of each file that the browser is to save: it says nothing itself, not even when the server has
 * broken off. `find` answers which window shows a frame, as the frame may be gone by the end.
 */
export function followDownloads(
  browser: Session,
  find: (frameId: string) => DesktopWindow | undefined,
  tell: (file: HostedDownload, host?: DesktopWindow) => void,
) {
  const running = new Map<string, { name: string; host?: DesktopWindow; since: number; isTold?: boolean }>();
  let taken: number[] = [];
  browser.on('Browser.downloadWillBegin', ({ guid, frameId, suggestedFilename: name }) => {
    const since = performance.now();
    running.set(guid, { name, host: find(frameId), since });
    taken = taken.filter(at => since - at < 60_000);
    if (taken.length < MOST_A_MINUTE) taken.push(since);
    else void browser.send('Browser.cancelDownload', { guid });
  });
  browser.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const file = running.get(guid);
    if (!file) return;
    const { name, host, since, isTold } = file;
    if (state !== 'inProgress') {
      running.delete(guid);
      return tell({ name: filePath ? basename(filePath) : name, step: state === 'completed' ? 'saved' : 'lost' }, host);
    }
    // Bytes also come while the user still chooses a place: until then that dialog has the keyboard.
    if (isTold || !host?.isFocused || performance.now() - since < SHORT_MS) return;
    file.isTold = true;
    tell({ name, step: 'coming' }, host);
  });
  void browser.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
}

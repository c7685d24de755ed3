import { basename } from 'node:path';
import type { Session } from './devTools';

/**
 * Tells what has become of each file that the browser was to save: it says nothing itself, not even when the server has
 * broken off. `find` answers from a frame's id what `ended` needs to know of it, as the frame may be gone by then.
 */
export function followDownloads<Source>(
  browser: Session,
  find: (frameId: string) => Source,
  ended: (name: string, isSaved: boolean, source: Source) => void,
) {
  const running = new Map<string, { name: string; source: Source }>();
  browser.on('Browser.downloadWillBegin', ({ guid, frameId, suggestedFilename: name }) => {
    running.set(guid, { name, source: find(frameId) });
  });
  browser.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const file = running.get(guid);
    if (!file || state === 'inProgress') return;
    running.delete(guid);
    ended(filePath ? basename(filePath) : file.name, state === 'completed', file.source);
  });
  void browser.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
}

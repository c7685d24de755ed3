import { basename } from 'node:path';
import type { HostedDownload } from '../../shared/records';
import type { DesktopWindow } from '../types';
import type { Session } from './devTools';
import type { Places } from './places';

/** Of a file that is there sooner, only the end is told. */
const SHORT_MS = 1000;
/** For each file the user is asked for a place over the whole window: a page could go on giving files without end. */
const MOST_A_MINUTE = 30;

interface Running {
  name: string;
  host?: DesktopWindow;
  since: number;
  place?: ReturnType<Places['take']>;
  isTold?: boolean;
}

/**
 * Tells what becomes of each file that the browser is to save: it says nothing itself, not even when the server has
 * broken off. `find` answers which window shows a frame, as the frame may be gone by the end. Where there are `places`,
 * they ask where the files go, and the browser doesn't.
 */
export function followDownloads(
  browser: Session,
  find: (frameId: string) => DesktopWindow | undefined,
  findPlaces: Promise<Places | undefined>,
  tell: (file: HostedDownload, host?: DesktopWindow) => void,
) {
  const running = new Map<string, Running>();
  let places: Places | undefined;
  let taken: number[] = [];
  async function end({ name, host, place }: Running, isWhole: boolean, filePath?: string) {
    const path = place ? await place.end(isWhole) : filePath;
    const isSaved = place ? path !== undefined : isWhole;
    tell({ name: path ? basename(path) : name, step: isSaved ? 'saved' : 'lost' }, host);
  }
  browser.on('Browser.downloadWillBegin', ({ guid, frameId, suggestedFilename: name }) => {
    const since = performance.now();
    const file: Running = { name, host: find(frameId), since };
    running.set(guid, file);
    const cancel = () => void browser.send('Browser.cancelDownload', { guid });
    taken = taken.filter(at => since - at < 60_000);
    if (taken.length >= MOST_A_MINUTE) return cancel();
    taken.push(since);
    file.place = places?.take(guid, name, file.host, cancel);
  });
  browser.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const file = running.get(guid);
    if (!file) return;
    const { name, host, since, place, isTold } = file;
    if (state !== 'inProgress') {
      running.delete(guid);
      return void end(file, state === 'completed', filePath);
    }
    // Bytes also come while the user still chooses a place: until then that dialog has the keyboard.
    if (isTold || place?.isAsked || !host?.isFocused || performance.now() - since < SHORT_MS) return;
    file.isTold = true;
    tell({ name, step: 'coming' }, host);
  });
  void browser.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
  async function replaceDialog() {
    const found = await findPlaces;
    if (!found) return;
    const kept = { behavior: 'allowAndName', downloadPath: found.folder } as const;
    await browser.send('Browser.setDownloadBehavior', { ...kept, eventsEnabled: true });
    places = found;
  }
  replaceDialog().catch(() => {}); // the browser has ended already
}

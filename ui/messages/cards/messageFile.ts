import { useEffect, useRef, useState } from 'react';
import { isUnderWay, type Message, transferApps } from '../../../shared/records';
import { serverTime } from '../../../shared/serverClock';
import { useLive } from '../../services/live';
import { logger } from '../../services/logger';
import { isSent, messageManager } from '../../services/messages';
import { getFileDownloadFullDir, getImageDownloadFullDir, getMyLocalTenantConfig } from '../../services/session';
import { Toast } from '../../services/toast';
import { DownloadTask, isOnDisk, uploadDownloadManager } from '../../services/transfers';
import { getFileCategory, joinPath, splitPath } from '../../services/utils/files';
import { WindowManager } from '../../services/windowManager';
import type { CardProps } from './card';

export type FileMessage = Message<'media/image' | 'media/video' | 'file/regular-file'>;

/** Name, size and path of a message's file; `media` is the path on the server. */
export function fileOf({ type, content }: FileMessage) {
  if ('raw' in content && content.raw) {
    const { media, size } = content.raw as { media: string; size: number };
    return { name: content.name || (media?.split('/').at(-1) ?? ''), media, size, kind: 'Photos' as const };
  }
  const { name = '', media, size, category } = content as Message<'file/regular-file'>['content'];
  return { name, media, size, kind: type === 'media/video' ? ('Videos' as const) : getFileCategory(name, category) };
}

/**
 * Downloads a message's file into this month's folder. `largestBytes` is checked again on the way, since the size in
 * the message may be wrong.
 */
export function downloadFile(message: FileMessage, isAutomatic = false, largestBytes?: number) {
  const running = uploadDownloadManager.findTaskByMsgId(message.id);
  if (running && isUnderWay(running)) return Toast.showTextWithKey('alreadyDownloadingFile');
  const { name, media, size, kind } = fileOf(message);
  const dir = message.type === 'media/image' ? getImageDownloadFullDir() : getFileDownloadFullDir();
  if (!dir) return largestBytes ? undefined : Toast.showTextWithKey('chooseStoragePath');
  const task = DownloadTask({ name, size, type: kind.toLowerCase() }, transferApps.chat, {
    volume: message.channel,
    path: media,
    dir,
    msgId: message.id,
    automaticDownload: isAutomatic,
    largestBytes,
  });
  uploadDownloadManager.download(task);
}

const AUTOMATIC_BYTES = 20 * 1024 * 1024;
const AUTOMATIC_MS = 86_400_000;

/**
 * The path of a message's file on this machine, and its transfer while there is one. In a conversation small new files
 * are downloaded automatically, if the user has switched that on.
 */
export function useMessageFile({ message, place }: Pick<CardProps<never>, 'place'> & { message: FileMessage }) {
  const task = useLive(uploadDownloadManager.byMessage, message.id);
  const isFetched = task?.type === 'download' && task.state === 'finish';
  const [stored, setStored] = useState<string>();
  const [missing, setMissing] = useState<string>();
  const known = (isFetched && joinPath(task.metadata.dir, task.savedFileName)) || message.localPath || stored;
  const path = known === missing ? undefined : known;
  const running = task && isUnderWay(task) ? task : undefined;

  /** If the file was moved or deleted, its stored path is removed. */
  async function isThere() {
    if (path && (await isOnDisk(path))) return true;
    if (path) uploadDownloadManager.updateMsgLocalPath(message.id);
    setMissing(path);
    if (isFetched) uploadDownloadManager.remove(task.id);
    return false;
  }

  // While the user is in another window, they may move or delete the file, or bring it back by connecting a disk.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a file that was fetched anew may lie where the old one was
  useEffect(() => {
    if (!known) return undefined;
    const look = async () => setMissing((await isOnDisk(known)) ? undefined : known);
    const lookAgain = () => void look();
    lookAgain();
    addEventListener('focus', lookAgain);
    return () => removeEventListener('focus', lookAgain);
  }, [known, isFetched && task.id]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each message that is shown
  useEffect(() => {
    const isWanted =
      place === 'conversation' &&
      isSent(message) &&
      fileOf(message).size < AUTOMATIC_BYTES &&
      serverTime() - message.creationDate < AUTOMATIC_MS &&
      !task &&
      getMyLocalTenantConfig().fileAutomaticDownload;
    if (isWanted) void isThere().then(isThere => isThere || downloadFile(message, true, AUTOMATIC_BYTES));
  }, [message.id]);

  // Copies of a message don't contain the path, so it is asked for.
  const isCopy = place === 'merged' || place === 'favorites' || place === 'favorite';
  useEffect(() => {
    if (!isCopy) return;
    messageManager.getMsgLocalPath(message.id).then(
      found => setStored(found?.localPath),
      error => logger.error('where a file lies can’t be found:', error),
    );
  }, [message.id, isCopy]);

  const onceHere = useRef<(path: string) => void>(undefined);
  useEffect(() => {
    if (!path) return;
    // The transfer may be removed from the list; the path is still needed.
    setStored(path);
    onceHere.current?.(path);
    onceHere.current = undefined;
  }, [path]);
  /** Opens the file, and downloads it first if necessary. */
  async function openFile(open: (path: string) => void) {
    if (path && (await isThere())) return open(path);
    if (running) return;
    onceHere.current = open;
    downloadFile(message, true);
  }

  return { path, isThere, running, openFile };
}

const DOCUMENTS = ['xls', 'xlsx', 'doc', 'docx', 'pdf', 'ppt', 'pptx', 'txt'];
const VIDEOS = ['mp4', 'mpg', 'mpeg', 'mov', 'wmv', 'flv', 'mkv', 'rm', 'rmvb', 'webm', '3gp', '3g2', 'ogg'];
const OPENED = [...DOCUMENTS, ...VIDEOS];

/**
 * Opens documents and videos with their program. Other files are only shown in their folder, because they could be
 * programs.
 */
export function openItem(path: string) {
  const { dir, name } = splitPath(path);
  const ending = name.split('.').at(-1) ?? '';
  if (OPENED.some(one => ending === one || ending === one.toUpperCase())) WindowManager.openItem(path);
  else WindowManager.openFolder(dir, name);
}

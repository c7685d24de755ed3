import { useEffect, useRef, useState } from 'react';
import { type Message, transferApps } from '../../../shared/records';
import { useLive } from '../../services/live';
import { logger } from '../../services/logger';
import { isSent, messageManager } from '../../services/messages';
import { getFileDownloadFullDir, getImageDownloadFullDir, getMyLocalTenantConfig } from '../../services/session';
import { Toast } from '../../services/toast';
import { DownloadTask, isOnDisk, isUnderWay, uploadDownloadManager } from '../../services/transfers';
import { getFileCategory, joinPath, splitPath } from '../../services/utils/files';
import { WindowManager } from '../../services/windowManager';
import type { CardProps } from './card';

export type FileMessage = Message<'media/image' | 'media/video' | 'file/regular-file'>;

/** What a message says of its file; `media` is its place among the conversation's files. */
export function fileOf({ type, content }: FileMessage) {
  if ('raw' in content && content.raw) {
    const { media, size } = content.raw as { media: string; size: number };
    return { name: content.name || (media?.split('/').at(-1) ?? ''), media, size, kind: 'Photos' as const };
  }
  const { name = '', media, size, category } = content as Message<'file/regular-file'>['content'];
  return { name, media, size, kind: type === 'media/video' ? ('Videos' as const) : getFileCategory(name, category) };
}

/** Fetches a message's file into this month's folder. What its sender says of its size may be wrong. */
export function downloadFile(message: FileMessage, isAutomatic = false, largestBytes?: number) {
  const running = uploadDownloadManager.findTaskByMsgId(message.id);
  if (running && isUnderWay(running)) return Toast.showTextWithKey('do_not_repeat_download');
  const { name, media, size, kind } = fileOf(message);
  const dir = message.type === 'media/image' ? getImageDownloadFullDir() : getFileDownloadFullDir();
  if (!dir) return;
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
 * Where a message's file lies on this machine, and its transfer while one is under way. In a conversation young and
 * small files come by themselves, where the user wants it so.
 */
export function useMessageFile({ message, place }: Pick<CardProps<never>, 'place'> & { message: FileMessage }) {
  const task = useLive(uploadDownloadManager.byMessage, message.id);
  const isFetched = task?.type === 'download' && task.state === 'finish';
  const [stored, setStored] = useState<string>();
  const [missing, setMissing] = useState<string>();
  const known = (isFetched && joinPath(task.metadata.dir, task.savedFileName)) || message.localPath || stored;
  const path = known === missing ? undefined : known;
  const running = task && isUnderWay(task) ? task : undefined;

  /** Where it was moved or deleted the message forgets the place. */
  async function isThere() {
    if (path && (await isOnDisk(path))) return true;
    if (path) uploadDownloadManager.updateMsgLocalPath(message.id);
    setMissing(path);
    if (isFetched) uploadDownloadManager.remove(task.id);
    return false;
  }

  // Its user may move or delete it while the window is left, and bring it back, as with a disk that is plugged in.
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
      Date.now() - message.creationDate < AUTOMATIC_MS &&
      !task &&
      getMyLocalTenantConfig().fileAutomaticDownload;
    if (isWanted) void isThere().then(isThere => isThere || downloadFile(message, true, AUTOMATIC_BYTES));
  }, [message.id]);

  // Copies of messages don't say it themselves.
  const isCopy = place === 'merged' || place === 'favorites' || place === 'favorite';
  useEffect(() => {
    if (!isCopy) return;
    messageManager.getMsgLocalPathg(message.id).then(
      found => setStored(found?.localPath),
      error => logger.error('where a file lies can’t be found:', error),
    );
  }, [message.id, isCopy]);

  const onceHere = useRef<(path: string) => void>(undefined);
  useEffect(() => {
    if (!path) return;
    // It stays known when its transfer leaves the list.
    setStored(path);
    onceHere.current?.(path);
    onceHere.current = undefined;
  }, [path]);
  /** Fetches the file first where it isn't here. */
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

/** Opens documents and videos with their own program; anything else, programs too, is shown in its folder. */
export function openItem(path: string) {
  const { dir, name } = splitPath(path);
  const ending = name.split('.').at(-1) ?? '';
  if (OPENED.some(one => ending === one || ending === one.toUpperCase())) WindowManager.openItem(path);
  else WindowManager.openFolder(dir, name);
}

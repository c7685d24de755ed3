import { type TransferMetadata, transferApps } from '../../../shared/records';
import { whileHere } from '../here';
import { logger } from '../logger';
import { Toast } from '../toast';
import { pathFor } from './localFiles';
import { UploadTask, uploadDownloadManager } from './uploadDownloadManager';
import { keepCover, readVideo } from './videos';

/**
 * Begins the upload of a file into a conversation. Its message is shown at once, and this doesn't wait for the upload.
 */
async function send(file: File, metadata: TransferMetadata) {
  const { name, size, type } = file;
  uploadDownloadManager.upload(
    UploadTask({ name, size, type, path: await pathFor(file) }, transferApps.chat, metadata),
  );
}

const isTooLarge = (file: File) => file.size > uploadDownloadManager.upFileSizeMax;

/** The conversation that files go to, and what they were sent together with. */
export type Destination = Pick<TransferMetadata, 'volume' | 'batch'>;

export async function sendChatFile(file: File, to: Destination) {
  if (isTooLarge(file)) throw new Error('DataLengthExceed');
  await send(file, { ...to, fileType: 'file' });
}

/** A picture's width and height; undefined when it can't be drawn. */
export async function measurePicture(file: Blob) {
  const image = new Image();
  const drawing = new Promise(resolve => {
    image.onload = () => resolve(true);
    image.onerror = () => resolve(false);
    image.src = URL.createObjectURL(file);
  });
  const isDrawn = await whileHere(drawing); // a slow drive's picture may come when its sender has left
  URL.revokeObjectURL(image.src);
  return isDrawn ? { width: image.naturalWidth, height: image.naturalHeight } : undefined;
}

export async function sendChatImage(file: File, to: Destination) {
  const size = await measurePicture(file);
  if (!size) return Toast.showTextWithKey('imageUploadFailed');
  await send(file, { ...to, ...size });
}

/**
 * Callers tell the user when a video is too large; here it is only left out. One that can't be played is sent as a
 * file.
 */
export async function sendChatVideo(file: File, to: Destination) {
  if (isTooLarge(file)) return;
  const source = URL.createObjectURL(file);
  try {
    const { frame, ...facts } = await readVideo(source);
    const coverFileName = frame && (await keepCover(to.volume, frame));
    await send(file, { ...to, fileType: 'video', ...facts, coverFileName });
  } catch (error) {
    logger.warn('a video goes as a file:', error);
    await sendChatFile(file, to);
  } finally {
    URL.revokeObjectURL(source);
  }
}

import { desktop } from '../../../desktop/page';
import type { Message } from '../../../shared/records';
import { copyPicture } from '../../services/copyPicture';
import { logger } from '../../services/logger';
import { textWithNames } from '../../services/messages';
import { Toast } from '../../services/toast';
import { isOnDisk } from '../../services/transfers';
import { storedLocale } from '../../texts';

/** Copies what is marked inside the message, or all of it with the names that the screen shows. */
const copyText = async ({ content }: Message, marked: string) =>
  navigator.clipboard.writeText(marked.trim() ? marked : await textWithNames(content, storedLocale()));

/** Copies a message: its text, its picture, or its file for use in a file manager. */
export async function copyMessage(message: Message, marked: string) {
  const { type, localPath } = message;
  try {
    if (!type.startsWith('media/') && type !== 'file/regular-file') return await copyText(message, marked);
    if (!localPath || !(await isOnDisk(localPath))) return Toast.showTextWithKey('fileNotFound');
    if (type === 'media/image') await copyPicture(localPath);
    else await desktop.call('copyFiles', [localPath]);
  } catch (error) {
    logger.error('ChatContextMenu/handleCopy', error);
    Toast.showTextWithKey('copyFailed');
  }
}

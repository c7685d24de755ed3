import type { Message } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import { logger } from '../../services/logger';
import { messageManager } from '../../services/messages';
import { findMedia } from '../../services/transfers';
import { fileAddress } from '../../services/utils/files';
import { pictureWindow } from '../../services/utils/pictureSizes';
import { WindowManager } from '../../services/windowManager';
import { sizeOf } from './mediaSize';
import { fileOf, openItem } from './messageFile';

const LEAST_WINDOW = { width: 530, height: 560 };

/** Opens the picture, video or file that a reply quotes. If it isn't on this machine, the download is offered. */
export async function openQuoted(message: Message) {
  if (message.type === 'media/image') {
    const picture = message as Message<'media/image'>;
    const path = await findMedia(message.channel, fileOf(picture).media);
    const { preview } = picture.content;
    const size = pictureWindow(preview?.width ? preview : sizeOf(picture.content), LEAST_WINDOW);
    const only = { ...message, imgMsgList: [message] };
    return WindowManager.open('image', {
      url: path ? fileAddress(path) : '',
      name: '',
      list: [],
      message: only,
      ...size,
    });
  }
  if (message.type !== 'media/video' && message.type !== 'file/regular-file') return undefined;
  const stored = await messageManager
    .getMsgLocalPath(message.id)
    .catch(error => void logger.error('where a file lies can’t be found:', error));
  const localPath = stored?.localPath || (await openDialog('receiveFile', { message, isToBeOpened: true }));
  if (!localPath) return undefined;
  if (message.type === 'file/regular-file') return openItem(localPath);
  return WindowManager.open('videoPlayer', { ...(message as Message<'media/video'>), localPath });
}

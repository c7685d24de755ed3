import type { Message } from '../../../shared/records';
import { openDialog } from '../../services/dialogs';
import { packageManifest } from '../../services/packageManifest';
import { saveAs } from '../../services/saveAs';
import { isOnDisk, uploadDownloadManager } from '../../services/transfers';
import { formatDate } from '../../services/utils/dates';
import { fileAddress, splitPath } from '../../services/utils/files';
import { WindowManager } from '../../services/windowManager';
import { storedOwnText } from '../texts';

/** The path of the message's file. If it was deleted, the path is removed and the download is offered. */
async function findFile(message: Message) {
  const { id, localPath = '' } = message;
  if (localPath && (await isOnDisk(localPath))) return localPath;
  uploadDownloadManager.updateMsgLocalPath(id);
  void openDialog('receiveFile', { message });
  return undefined;
}

/** A suggested file name, because pictures have none or one that means nothing. */
function nameFor({ type, content, localPath = '' }: Message) {
  const { name = '' } = content;
  if (type !== 'media/image' && !localPath.startsWith('data:')) return name;
  const ending = (name.includes('.') && name.split('.').at(-1)) || 'png';
  return `${packageManifest.build.productName}_${formatDate(Date.now(), 'yyyyMMddHHmmssS')}.${ending}`;
}

/** Saves the message's file in a place that the user chooses. The dialog begins in the folder that was chosen last. */
export async function saveMessageFile(message: Message) {
  const path = await findFile(message);
  if (!path) return;
  const label = storedOwnText(message.type === 'media/image' ? 'pictures' : 'files');
  await saveAs(nameFor(message), fileAddress(path), label);
}

/** Shows the message's file in its folder. */
export async function showInFolder(message: Message) {
  const path = await findFile(message);
  if (!path) return;
  const { dir, name } = splitPath(path);
  WindowManager.openFolder(dir, name);
}

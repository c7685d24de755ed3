import { desktop } from '../../../desktop/page';
import { format, storedText } from '../../texts';
import { alertManager } from '../alertManager';
import { Toast } from '../toast';
import { uploadDownloadManager } from './uploadDownloadManager';

/** Whether one of them is a folder, which can't be sent: says so. */
export async function hasFolder(files: readonly File[]) {
  const isFolder = async (file: File) => {
    const path = desktop.pathOf(file);
    return Boolean(path && (await desktop.call('pathFacts', path))?.isFolder);
  };
  const found = (await Promise.all(files.map(isFolder))).some(Boolean);
  if (found) Toast.showTextWithKey('foldersNotSupported');
  return found;
}

/** Says how large a file may be. */
export function tellTooLarge() {
  const size = uploadDownloadManager.getUpFileSizeMaxStr();
  alertManager.alert(format(storedText('uploadTooLarge') ?? '', { size }), 'warning');
}

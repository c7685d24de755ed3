import { type TransferTask, transferApps } from '../../shared/records';
import { logger } from '../services/logger';
import { VolumeApi, type VolumeFile } from '../services/servers';
import { Toast } from '../services/toast';
import { uploadDownloadManager } from '../services/transfers';
import { makeTurns } from '../services/utils/turns';
import type { Work } from '.';
import { SHARED_DISKS, shownItems } from './drive';
import { folderPermissions } from './drivePermissions';

/** Where an entry of a folder lies in its volume. */
export const pathIn = (folder: string, name: string) => `${folder === '/' ? '' : folder}/${name}`;
const folderOf = (path: string) => path.slice(0, path.lastIndexOf('/')) || '/';

const askForFolder = makeTurns();
const askForVolumes = makeTurns();

/** Opens a folder, or shows anew what the open one holds. Only what was asked for last is shown. */
export const loadVolumeFiles =
  (volumeId: string, navpath = '/'): Work =>
  async dispatch => {
    const isLatest = askForFolder();
    dispatch({ type: 'LOAD_VOLUME_FILES_START', volumeId, navpath });
    try {
      const folder = await VolumeApi.getVolumeFolderOrFile(volumeId, navpath);
      const privileges = await folderPermissions(folder, volumeId);
      const { children: files = [] } = folder;
      if (isLatest()) dispatch({ type: 'LOAD_VOLUME_FILES_SUCCESS', files, privileges });
    } catch (error) {
      logger.error('loadVolumeFiles', error);
      if (isLatest()) dispatch({ type: 'LOAD_VOLUME_FILES_ERROR' });
    }
  };

/** Shows the list of shared disks, and loads it anew. */
export const loadSharedDisks = (): Work => async dispatch => {
  askForFolder(); // a folder that is still loading isn't wanted any more
  dispatch({ type: 'LOAD_SHARED_DISKS' });
  await dispatch(loadVolume());
};

/** Learns the volumes and the space they take. Where none is open, or the open one is gone, the user's own opens. */
export const loadVolume = (): Work => async (dispatch, getState) => {
  const isLatest = askForVolumes();
  dispatch({ type: 'LOAD_VOLUME_START' });
  try {
    const volumes = await VolumeApi.getVolume();
    if (!isLatest()) return;
    dispatch({ type: 'LOAD_VOLUME_SUCCESS', volumes });
    const { volumeId } = getState().drive;
    if (volumeId === SHARED_DISKS || volumes.some(({ id }) => id === volumeId)) return;
    const own = volumes.find(({ type }) => type === 'private');
    await dispatch(own ? loadVolumeFiles(own.id) : loadSharedDisks());
  } catch (error) {
    logger.error('loadVolume', error);
    if (isLatest()) dispatch({ type: 'LOAD_VOLUME_ERROR' });
  }
};

/** Shows what the server holds now. */
export const refreshVolume = (): Work => async (dispatch, getState) => {
  const { volumeId, navpath } = getState().drive;
  const isFolder = volumeId && volumeId !== SHARED_DISKS;
  await Promise.all([dispatch(loadVolume()), isFolder && dispatch(loadVolumeFiles(volumeId, navpath))]);
};

/** Shows a file that has come to the drive, where its folder is open. */
const addTempVolumeFiles =
  ({ metadata: { volume, path = '' }, uploadInfo }: TransferTask): Work =>
  async (dispatch, getState) => {
    const { volumeId, navpath, files, loaderFilesState } = getState().drive;
    if (!volumeId) return; // the drive asks for everything when it is opened
    const isShown = volume === volumeId && folderOf(path) === navpath;
    // The listing that is being loaded may have been made before the file came.
    const isLoading = loaderFilesState === 'start';
    const file = uploadInfo as VolumeFile;
    if (isShown && !isLoading)
      dispatch({
        type: 'UPDATE_VOLUME_FILES',
        files: [file, ...files.filter(({ id }) => id !== file.id)],
      });
    await dispatch(isShown && isLoading ? refreshVolume() : loadVolume());
  };

/** Shows what has gone up, and says why something couldn't. Returns the function that ends this. */
export const followDriveUploads = (): Work<() => void> => dispatch => {
  const ends = [
    uploadDownloadManager.on('task-complete', task => {
      if (task.type === 'upload' && task.app === transferApps.drive) void dispatch(addTempVolumeFiles(task));
    }),
    uploadDownloadManager.on('cloud-drive-upload-failed', ({ error }) => {
      if (error === 'nameTooLong') Toast.showTextWithKey('fileNameTooLong');
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
};

/** Ticks an entry, or takes its tick away; as a range, ticks all from the one ticked last. */
export const selectFile =
  (id: string, isRange = false): Work<void> =>
  (dispatch, getState) => {
    const { drive } = getState();
    const fileSelections = new Set(drive.fileSelections);
    const ids = shownItems(drive).map(item => item.id);
    const first = isRange ? ids.indexOf([...fileSelections].at(-1) ?? '') : -1;
    if (first >= 0) {
      const last = ids.indexOf(id);
      for (const one of ids.slice(Math.min(first, last), Math.max(first, last) + 1)) fileSelections.add(one);
    } else if (!fileSelections.delete(id)) {
      fileSelections.add(id);
    }
    dispatch({ type: 'SELECT_FILE', fileSelections });
  };

import { createSelector } from '@reduxjs/toolkit';
import type { Volume, VolumeFile } from '../services/servers';
import { fileComparator } from '../services/utils/files';
import type { DrivePermissions } from './drivePermissions';
import { assign, makeDataSlice, type RequestState } from './slice';

/** Stands for the list of shared disks where a volume's id stands otherwise. */
export const SHARED_DISKS = 'public';
/** Stands for a folder that isn't made yet where an entry's id stands otherwise. */
export const NEW_FOLDER = '0000011111';

export interface SharedDisk extends Volume {
  type: 'public';
  /** Bytes that it holds. */
  size?: number;
}

/** What a row of the list shows. */
export type DriveItem = SharedDisk | VolumeFile;

export interface DriveOrder {
  dimension: 'name' | 'lastUpdate' | 'size';
  asc: boolean;
}

export interface DriveState {
  /** The user's own, and the shared disks that the user is in. */
  volumes: readonly Volume[];
  loaderState?: RequestState;

  /** Whose folder is shown. */
  volumeId?: string;
  /** The folder shown. */
  navpath: string;
  /** What lies in it, in the server's order. */
  files: readonly VolumeFile[];
  loaderFilesState?: RequestState;
  privileges: DrivePermissions;
  /** Ids of the entries, or of the shared disks, that are ticked. */
  fileSelections: ReadonlySet<string>;
  /** Id of the entry or disk that is getting a name. */
  renamedId?: string;
  sortOrder: DriveOrder;
  /** Name or id of the row that the user comes back to, or has just named: the list keeps it in view. */
  marked?: string;
}

type Files = Pick<DriveState, 'files'>;

export interface DriveActions {
  LOAD_VOLUME_START: object;
  LOAD_VOLUME_SUCCESS: Pick<DriveState, 'volumes'>;
  LOAD_VOLUME_ERROR: object;
  LOAD_SHARED_DISKS: object;
  LOAD_VOLUME_FILES_START: { volumeId: string; navpath: string };
  LOAD_VOLUME_FILES_SUCCESS: Files & Pick<DriveState, 'privileges'>;
  LOAD_VOLUME_FILES_ERROR: object;
  UPDATE_VOLUME_FILES: Files;
  SELECT_FILE: Pick<DriveState, 'fileSelections'>;
  START_RENAME: { renamedId: string };
  CANCEL_RENAME: object;
  RENAME_SUCCESS: { marked: string };
  SORT_VOLUME_FILES: Pick<DriveState, 'sortOrder'>;
}

const nowhere: DriveState = {
  volumes: [],
  navpath: '/',
  files: [],
  privileges: { canRead: true, canWrite: true },
  fileSelections: new Set(),
  sortOrder: { dimension: 'lastUpdate', asc: false },
};
const { files, privileges, fileSelections } = nowhere;
/** The entry of folder `from` in which folder `to` lies; "" when it lies elsewhere. */
const wayDown = (from: string, to: string) => {
  const start = from === '/' ? from : `${from}/`;
  return to.startsWith(start) ? to.slice(start.length).split('/')[0] : '';
};
/** The selected items that still exist. */
const stillThere = (selections: ReadonlySet<string>, items: readonly { id: string }[]) =>
  new Set(items.flatMap(({ id }) => (selections.has(id) ? id : [])));
const elsewhere = { files, privileges, fileSelections, renamedId: undefined };

export const driveReducer = makeDataSlice<DriveState, DriveActions>(nowhere, {
  LOAD_VOLUME_START: () => ({ loaderState: 'start' }),
  LOAD_VOLUME_SUCCESS: ({ volumes }, state) => ({
    volumes,
    loaderState: 'success',
    ...(state.volumeId === SHARED_DISKS && { fileSelections: stillThere(state.fileSelections, volumes) }),
  }),
  LOAD_VOLUME_ERROR: () => ({ loaderState: 'error' }),
  LOAD_SHARED_DISKS: (_action, { volumeId }) => ({
    volumeId: SHARED_DISKS,
    navpath: '/',
    ...elsewhere,
    marked: volumeId,
  }),
  LOAD_VOLUME_FILES_START: ({ volumeId, navpath }, state) => ({
    loaderFilesState: 'start',
    // A folder that is loaded again stays as it is meanwhile.
    ...(volumeId === state.volumeId && navpath === state.navpath
      ? undefined
      : {
          volumeId,
          navpath,
          ...elsewhere,
          marked: volumeId === state.volumeId ? wayDown(navpath, state.navpath) : '',
        }),
  }),
  LOAD_VOLUME_FILES_SUCCESS: ({ files, privileges }, state) => ({
    files,
    privileges,
    fileSelections: stillThere(state.fileSelections, files),
    loaderFilesState: 'success',
  }),
  LOAD_VOLUME_FILES_ERROR: (_action, { files }) => ({
    loaderFilesState: 'error',
    // A folder that can't be shown offers no upload.
    ...(!files.length && { privileges: { canRead: false, canWrite: false } }),
  }),
  UPDATE_VOLUME_FILES: assign,
  SELECT_FILE: assign,
  START_RENAME: ({ renamedId }) => ({ renamedId, marked: renamedId }),
  CANCEL_RENAME: () => ({ renamedId: undefined }),
  RENAME_SUCCESS: ({ marked }) => ({ marked, renamedId: undefined }),
  SORT_VOLUME_FILES: assign,
});

/** The rows of the list in their order. */
export const shownItems = createSelector(
  [
    ({ volumes }: DriveState) => volumes,
    ({ volumeId }) => volumeId,
    ({ files }) => files,
    ({ sortOrder }) => sortOrder,
  ],
  (volumes, volumeId, files, { dimension, asc }) => {
    const disks = volumes.flatMap(volume =>
      volume.type === 'public' ? { ...volume, type: volume.type, size: volume.quota?.used } : [],
    );
    const items: readonly DriveItem[] = volumeId === SHARED_DISKS ? disks : files;
    return items.toSorted(fileComparator<DriveItem>(dimension, asc));
  },
);
export const selectedItems = createSelector(
  [shownItems, (drive: DriveState) => drive.fileSelections],
  (items, selections) => items.filter(({ id }) => selections.has(id)),
);
/** Whether the list keeps the row in view. */
export const isMarkedBy = ({ marked }: DriveState, { id, name }: DriveItem) => marked === id || marked === name;
/** Whether a shared disk is open: others may change its folders at any time. */
export const isInSharedDisk = ({ volumes, volumeId }: DriveState) =>
  volumes.some(({ id, type }) => id === volumeId && type === 'public');

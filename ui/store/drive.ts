import { assign, makeDataSlice, type RequestState } from './slice';

/** The user's own volume, or a shared disk. */
export interface Volume {
  id: string;
  name: string;
  type: 'private' | 'public';
  /** Bytes. */
  quota: { used: number; total: number };
  owner?: string;
  members?: readonly string[];
  creationDate?: number;
  lastUpdate?: number;
  /** Bytes that a shared disk holds. */
  size?: number;
}

/** An entry of a folder. */
export interface VolumeFile {
  id: string;
  name: string;
  type: 'directory' | 'regular';
  format?: string;
  /** Bytes. */
  size?: number;
  owner?: string;
  ownerName?: string;
  ownerPrivilege?: unknown;
  othersPrivilege?: unknown;
  groups?: unknown;
  volume?: string;
  parent?: string;
  lastUpdate?: number;
}

/** What the user may do in a folder, as its server says it: 1 or 0. */
export interface DrivePermissions {
  canRead: 0 | 1;
  canWrite: 0 | 1;
  canExecute: 0 | 1;
}

export interface DriveState {
  /** The user's own, and the entry "public" for all shared disks. */
  volumes: readonly Volume[];
  sharedDisks?: readonly Volume[];
  loaderState?: RequestState;
  shouldUpdateVolumn?: boolean;
  shouldUpdateSharedDisks?: boolean;

  // The folder shown; with the volume "public" it is the list of shared disks.
  volumeId?: string;
  volumeName?: string;
  volumeType?: 'private' | 'public';
  navpath?: string;
  files: readonly VolumeFile[];
  loaderFilesState?: RequestState;
  /** Everything is allowed while it is absent. */
  privileges?: DrivePermissions;
  checkState?: 'start' | 'error';
  /** "403": the user may not read the folder. */
  checkError?: string;
  fileSelections?: readonly (VolumeFile | Volume)[];
  isAllFilesChecked?: boolean;

  /** A new folder is being named, or an entry renamed. */
  isLock?: boolean;
  isRenameState?: boolean;
  shouldScroolTop?: boolean;
  renameState?: 'start' | 'error';
  createDiskState?: RequestState;
  deleteDiskState?: RequestState;
}

type State = DriveState;
type Volumes = Required<Pick<State, 'volumes' | 'sharedDisks'>>;
type Disks = Required<Pick<State, 'sharedDisks'>>;
type Files = Pick<State, 'files'>;
type Selection = Required<Pick<State, 'fileSelections'>>;
type Unlocked = { isLock: false };

export interface DriveActions {
  LOAD_VOLUME_START: object;
  LOAD_VOLUME_SUCCESS: Volumes;
  LOAD_VOLUME_ERROR: object;
  UPDATE_VOLUME_SUCCESS: Volumes;
  /** Shows the disks that are known; they are asked for anew behind that. */
  LOAD_SHARED_DISKS: Disks &
    Selection &
    Unlocked & { volumeId: 'public'; volumeName: string; volumeType: 'public'; navpath: '/' };
  REFRESH_SHARED_DISK_START: Selection;
  REFRESH_SHARED_DISK_SUCCESS: Disks & Unlocked;
  REFRESH_SHARED_DISK_ERROR: object;
  CHECK_FILE_PERMISSION_START: { checkState: 'start' };
  CHECK_FILE_PERMISSION_ERROR: { checkState: 'error'; error: '403' };
  LOAD_VOLUME_FILES_START: Selection & { volumeType: 'private' | 'public' };
  LOAD_VOLUME_FILES_SUCCESS: Files &
    Unlocked & { volumeId: string; volumeName: string; privileges?: DrivePermissions; navpath: string };
  LOAD_VOLUME_FILES_ERROR: object;
  ADD_TEMP_VOLUME_FILES_SUCCESS: Files;
  SORT_VOLUME_FILES_SUCCESS: Files;
  SORT_SHARED_DISKS_SUCCESS: Disks;
  PAEPARE_NEW_FOLDER_SUCCESS: Files & { isLock: true; isRenameState: false };
  DO_NEW_FOLDER_SUCCESS: Files & Unlocked;
  CANCEL_NEW_FOLDER: Files & Unlocked;
  PAEPARE_RENAME_SUCCESS: { isLock: true; isRenameState: true };
  DO_RENAME_START: object;
  DO_RENAME_SUCCESS: Files & Unlocked & { isRenameState: false };
  DO_RENAME_ERROR: object;
  CANCEL_RENAME: Unlocked & { isRenameState: false };
  RENAME_SHARED_DISK_SUCCESS: Disks & Unlocked & { isRenameState: false };
  CREATE_SHARED_DISK_START: object;
  CREATE_SHARED_DISK_SUCCESS: object;
  CREATE_SHARED_DISK_ERROR: object;
  DELETE_SHARED_DISK_START: Selection & { isAllFilesChecked: false };
  DELETE_SHARED_DISK_SUCCESS: Disks;
  DELETE_SHARED_DISK_ERROR: object;
  SELECT_FILE: Selection & { isAllFilesChecked: boolean };
}

const updated = { shouldUpdateVolumn: false, shouldUpdateSharedDisks: false };
const named = ({ files, isLock }: Files & Unlocked) => ({
  files,
  isLock,
  isRenameState: undefined,
  shouldScroolTop: false,
});

export const driveReducer = makeDataSlice<DriveState, DriveActions>(
  { volumes: [], files: [] },
  {
    LOAD_VOLUME_START: () => ({ loaderState: 'start' }),
    LOAD_VOLUME_SUCCESS: action => ({ ...assign(action), ...updated, loaderState: 'success' }),
    LOAD_VOLUME_ERROR: () => ({ loaderState: 'error' }),
    UPDATE_VOLUME_SUCCESS: action => ({ ...assign(action), ...updated }),
    LOAD_SHARED_DISKS: action => ({
      ...assign(action),
      isAllFilesChecked: false,
      loaderFilesState: 'success',
      shouldUpdateSharedDisks: true,
    }),
    REFRESH_SHARED_DISK_START: ({ fileSelections }) => ({
      fileSelections,
      loaderFilesState: 'start',
      shouldUpdateSharedDisks: false,
    }),
    REFRESH_SHARED_DISK_SUCCESS: ({ sharedDisks, isLock }) => ({
      sharedDisks,
      isLock,
      loaderFilesState: 'success',
      shouldUpdateSharedDisks: false,
    }),
    REFRESH_SHARED_DISK_ERROR: () => ({ loaderFilesState: 'error', shouldUpdateSharedDisks: false }),
    CHECK_FILE_PERMISSION_START: assign,
    CHECK_FILE_PERMISSION_ERROR: ({ checkState, error }) => ({ checkState, checkError: error }),
    LOAD_VOLUME_FILES_START: ({ volumeType, fileSelections }) => ({
      volumeType,
      fileSelections,
      isAllFilesChecked: false,
      loaderFilesState: 'start',
    }),
    LOAD_VOLUME_FILES_SUCCESS: action => ({ privileges: undefined, ...assign(action), loaderFilesState: 'success' }),
    LOAD_VOLUME_FILES_ERROR: () => ({ loaderFilesState: 'error' }),
    ADD_TEMP_VOLUME_FILES_SUCCESS: ({ files }) => ({ files, shouldUpdateVolumn: true }),
    SORT_VOLUME_FILES_SUCCESS: assign,
    SORT_SHARED_DISKS_SUCCESS: assign,
    PAEPARE_NEW_FOLDER_SUCCESS: action => ({
      ...assign(action),
      loaderFilesState: 'success',
      shouldScroolTop: true,
    }),
    DO_NEW_FOLDER_SUCCESS: named,
    CANCEL_NEW_FOLDER: named,
    PAEPARE_RENAME_SUCCESS: action => ({ ...assign(action), shouldScroolTop: false }),
    DO_RENAME_START: () => ({ renameState: 'start' }),
    DO_RENAME_SUCCESS: assign,
    DO_RENAME_ERROR: () => ({ renameState: 'error' }),
    CANCEL_RENAME: assign,
    RENAME_SHARED_DISK_SUCCESS: assign,
    CREATE_SHARED_DISK_START: () => ({ createDiskState: 'start' }),
    CREATE_SHARED_DISK_SUCCESS: () => ({ createDiskState: 'success', shouldUpdateSharedDisks: true }),
    CREATE_SHARED_DISK_ERROR: () => ({ createDiskState: 'error' }),
    DELETE_SHARED_DISK_START: action => ({ ...assign(action), deleteDiskState: 'start' }),
    DELETE_SHARED_DISK_SUCCESS: ({ sharedDisks }) => ({ sharedDisks, deleteDiskState: 'success' }),
    DELETE_SHARED_DISK_ERROR: () => ({ deleteDiskState: 'error' }),
    SELECT_FILE: assign,
  },
);

import { type TransferTask, transferApps } from '../../../shared/records';
import { ExceptionReporter } from '../exceptionReporter';
import { del, get, path, post, put, type RequestError } from '../http/requests';
import { getCloudDiskDownloadFullDir } from '../session/configs';
import { DownloadTask, uploadDownloadManager } from '../transfers/uploadDownloadManager';
import { splitPath } from '../utils/files';
import { asks, changes, withNames } from './api';

/** The user's own volume, or a shared disk. */
export interface Volume {
  id: string;
  name: string;
  type: 'private' | 'public';
  /** Bytes. */
  quota?: { used: number; total: number };
  owner?: string;
  members?: readonly string[];
  creationDate?: number;
  lastUpdate?: number;
}

/** An entry of a folder. A privilege adds up 4 for reading, 2 for writing and 1 for executing. */
export interface VolumeFile {
  id: string;
  name: string;
  type: 'directory' | 'regular';
  /** Its media type. */
  format?: string;
  /** Bytes; a text where the file comes from an older system. */
  size?: number | string;
  owner?: string;
  ownerPrivilege?: number;
  othersPrivilege?: number;
  /** What each permission group may do with it. */
  groups?: Readonly<Record<string, number>>;
  volume?: string;
  parent?: string;
  lastUpdate?: number;
}

/** A folder with what lies in it; an empty one has no `children`. */
export interface VolumeFolderListing extends VolumeFile {
  children?: readonly VolumeFile[];
}

/** People who may do the same on a shared disk. */
export interface VolumeGroup {
  id: string;
  name: string;
  privilege?: number;
  members?: readonly string[];
}

/** Where an entry is, and the folder that it goes into. */
export interface Relocation {
  from: string;
  to: string;
}

/** For operations on whole folders, which may take the server very long. */
const unhurried = { timeoutMs: null };

/**
 * Leaves out entries without a name: an entry's path ends with its name, so that deleting such a one would delete its
 * folder.
 */
const withReachable = ({ children, ...folder }: VolumeFolderListing): VolumeFolderListing => ({
  ...folder,
  ...(children && { children: children.filter(({ name }) => name) }),
});

type Calls = Record<string, (...values: never[]) => Promise<unknown>>;

/** Reports each call that fails to the statistics server, by its address. */
const reported = <Table extends Calls>(calls: Table) =>
  Object.fromEntries(
    Object.entries(calls).map(([name, call]) => [
      name,
      (...values: never[]) =>
        call(...values).catch(error => {
          const { address = `cloudDrive/${name}` } = error as RequestError;
          ExceptionReporter.sendException({ errorUrl: address, errorInfo: error });
          throw error;
        }),
    ]),
  ) as Table;

/** Downloads a file into the folder for the drive's downloads, and answers how that went. */
function DownloadService(volume: string, file: string) {
  const metadata = { volume, path: file, dir: getCloudDiskDownloadFullDir() };
  const task = DownloadTask({ name: splitPath(file).name, size: 0, type: '' }, transferApps.drive, metadata);
  return new Promise<'下载成功' | '下载失败'>(resolve => {
    const end = (answer: '下载成功' | '下载失败') => (ended: TransferTask) => {
      if (ended.id !== task.id) return;
      for (const stop of listening) stop();
      resolve(answer);
    };
    const listening = [
      uploadDownloadManager.on('task-complete', end('下载成功')),
      uploadDownloadManager.on('task-failed', end('下载失败')),
      uploadDownloadManager.on('task-aborted', end('下载失败')),
    ];
    uploadDownloadManager.download(task);
  });
}

/** The cloud drive's server. A path begins with "/", the top of its volume. */
export const VolumeApi = {
  ...reported({
    ...asks({
      getVolume: () => get<Volume[]>('cloudDrive', '/volume', { read: withNames }),
      createSharedDisk: (name: string) => post<Volume>('cloudDrive', '/volume/', { json: { name } }),
      getVolumeFolderOrFile: (volume: string, folder: string) =>
        get<VolumeFolderListing>('cloudDrive', path`/volume/${volume}/file?path=${folder}`, { read: withReachable }),
      getVolumeGroups: (volume: string) =>
        get<VolumeGroup[]>('cloudDrive', path`/group?volume=${volume}`, { read: withNames }),
      /** The groups that the user is in, or all. */
      getVolumeForGroups: (volume: string, isMember: boolean) =>
        get<VolumeGroup[]>('cloudDrive', path`/volume/${volume}/group?isMember=${String(isMember)}`, {
          read: withNames,
        }),
    }),
    ...changes({
      addGroupMember: (group: string, members: readonly string[]) =>
        post('cloudDrive', path`/group/${group}/member`, { json: { members }, isRepeatable: true }),
      deleteVolumeGroupMember: (group: string, members: readonly string[]) =>
        del('cloudDrive', path`/group/${group}/member`, { json: { members }, isRepeatable: true }),
    }),
  }),
  ...asks({
    createFolder: (volume: string, folder: string) =>
      post<VolumeFile>('cloudDrive', path`/volume/${volume}/directory?path=${folder}`),
    /** Copies a file into a conversation; answers where it lies there. */
    shareFileToChannel: (volume: string, channel: string, file: string) =>
      post<{ path: string }>('cloudDrive', path`/volume/${volume}/file/share/channel/${channel}?path=${file}`, {
        ...unhurried,
        isRepeatable: true,
      }),
    /** The way for browsers: a form for the storage, and then the file itself. */
    uploadService: (volume: string, body: object) =>
      post('cloudDrive', path`/volume/${volume}/file/request?strategy=ali-oss-policy`, { json: body }),
    uploadOSS: (address: string, body: object) => post(null, address, { as: 'anybody', body: JSON.stringify(body) }),
    getMemberByGroupid: (group: string) => get<string[]>('cloudDrive', path`/group/${group}/member`),
  }),
  ...changes({
    updateVolume: (volume: string, name: string) =>
      put('cloudDrive', path`/volume/${volume}?name=${name}`, { isRepeatable: true }),
    deleteVolume: (volume: string) => del('cloudDrive', path`/volume/${volume}`, unhurried),
    /** Renames a file as well. */
    ModifyFolder: (volume: string, file: string, name: string) =>
      put('cloudDrive', path`/volume/${volume}/file/name?path=${file}&name=${name}`),
    deleteFile: (volume: string, entries: readonly { path: string }[]) =>
      del('cloudDrive', path`/volume/${volume}/file`, { json: entries, ...unhurried }),
    MoveService: (volume: string, moves: readonly Relocation[]) =>
      put('cloudDrive', path`/volume/${volume}/file/path`, { json: moves, ...unhurried }),
    CopyService: (volume: string, copies: readonly Relocation[]) =>
      post('cloudDrive', path`/volume/${volume}/file/duplication`, { json: copies, ...unhurried }),
    /** A copy for the people of another volume. */
    shareCopy: (volume: string, target: string, file: string, to: string) =>
      post('cloudDrive', path`/volume/${volume}/file/share/volume/${target}?path=${file}&to=${to}`, unhurried),
    /** Into another volume. */
    fileOperation: (operation: 'move' | 'copy', source: string, targetVolume: string, moves: readonly Relocation[]) =>
      post('cloudDrive', path`/volume/${source}/file/operation`, {
        json: { targetVolume, operation, requests: moves.map(({ from, to }) => ({ source: from, destination: to })) },
        ...unhurried,
      }),

    /** Only the disk's members can be in one of its groups. */
    addVolumeMember: (volume: string, members: readonly string[]) =>
      post('cloudDrive', path`/volume/${volume}/member`, {
        json: { defaultGroupSync: false, members },
        isRepeatable: true,
      }),
  }),
  DownloadService,
};

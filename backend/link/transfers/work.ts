import { basename } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { TransferTask } from '../../../shared/records';
import type { Access } from '../access';
import { type Job, retry } from './attempts';
import { type DownloadState, discardDownload, download } from './download';
import {
  confirmUpload,
  findReported,
  grantDownload,
  grantUpload,
  isChat,
  type StoredObject,
  type UploadGrant,
  type UploadInfo,
} from './servers';
import type { Grant } from './signatures';
import { ask } from './storage';
import { discardUpload, type UploadState, upload } from './upload';

/** What a later attempt can continue from. */
export interface Begun {
  object?: StoredObject;
  /** The drive was told of the file. That may have counted although no answer came. */
  isReported?: boolean;
  upload?: UploadState;
  download?: DownloadState;
}

export interface Work extends Pick<Job<never>, 'signal' | 'onProgress'> {
  access: Access;
  task: TransferTask;
  begun: Begun;
  /** A server has given access to the storage. */
  onGrant(grant: Grant): void;
  /** Called whenever there is more to continue from, so that it can be stored. */
  onBegun(begun: Begun): void;
}

/** A busy server may still take a report this long after its connection has gone. */
const LATE_MS = 5000;

/** Uploads a task's file, and answers the fields of the task that change with it. */
export async function sendFile({
  access,
  task,
  begun,
  onGrant,
  onBegun,
  ...job
}: Work): Promise<Partial<TransferTask>> {
  const { signal } = job;
  let grant: UploadGrant | undefined;
  let { object, isReported } = begun;
  /** The file's entry, if an earlier report has counted. */
  async function findEarlier() {
    const found = object && isReported ? await findReported(access, task, object) : undefined;
    signal.throwIfAborted();
    return found;
  }
  const ended = (uploadInfo: UploadInfo) => ({ uploadInfo, savedFileName: uploadInfo.name });

  const earlier = await retry(signal, findEarlier); // spares sending a small file again, which keeps no parts
  if (earlier) return ended(earlier);
  const uploaded = await upload(task.file.path ?? '', {
    ...job,
    async getGrant() {
      grant = await grantUpload(access, task, object);
      onGrant(grant);
      if (!object) onBegun({ object: (object = { id: grant.key, path: grant.callbackPath }) });
      return grant;
    },
    state: begun.upload,
    onState: state => onBegun({ upload: state }),
  });
  const report = async () => {
    let found = await findEarlier();
    if (isReported && !found) {
      await sleep(LATE_MS, undefined, { signal });
      found = await findEarlier();
    }
    if (found) return found;
    // A conversation keeps its files by their paths, so that none is there twice.
    if (!isChat(task)) onBegun({ isReported: (isReported = true) });
    return confirmUpload(access, task, grant as UploadGrant, uploaded);
  };
  return ended(await retry(signal, report));
}

/** Downloads a task's file into its folder. */
export async function fetchFile({
  access,
  task,
  begun,
  onGrant,
  onBegun,
  ...job
}: Work): Promise<Partial<TransferTask>> {
  const { dir = '', dstFileName, largestBytes } = task.metadata;
  const { name, size: statedBytes } = task.file;
  const isReplacing = Boolean(dstFileName);
  const target = { folder: dir, name: dstFileName || name, isReplacing, largestBytes, statedBytes };
  const path = await download(target, {
    ...job,
    async getGrant() {
      const grant = await grantDownload(access, task);
      onGrant(grant);
      return grant;
    },
    state: begun.download,
    onState: state => onBegun({ download: state }),
  });
  return { savedFileName: basename(path) };
}

/** Deletes the partial data of a transfer that won't be continued. */
export async function discard(access: Access, task: TransferTask, begun: Begun) {
  if (begun.download) await discardDownload(begun.download);
  if (!begun.upload) return;
  const grant = await grantUpload(access, task, begun.object);
  await discardUpload((method, call) => ask(grant, method, call), begun.upload);
}

import { basename } from 'node:path';
import type { TransferTask } from '../../../shared/records';
import type { Access } from '../access';
import { type Job, retry } from './attempts';
import { type DownloadState, discardDownload, download } from './download';
import { confirmUpload, grantDownload, grantUpload, type StoredObject, type UploadGrant } from './servers';
import type { Grant } from './signatures';
import { ask } from './storage';
import { discardUpload, type UploadState, upload } from './upload';

/** What a later attempt can continue from. */
export interface Begun {
  object?: StoredObject;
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

/** Uploads a task's file, and answers the fields of the task that change with it. */
export async function sendFile({
  access,
  task,
  begun,
  onGrant,
  onBegun,
  ...job
}: Work): Promise<Partial<TransferTask>> {
  let grant: UploadGrant | undefined;
  let { object } = begun;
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
  const { signal } = job;
  const uploadInfo = await retry(signal, () => confirmUpload(access, task, grant as UploadGrant, uploaded));
  return { uploadInfo, savedFileName: uploadInfo.name };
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
  const target = { folder: dir, name: dstFileName || task.file.name, isReplacing: Boolean(dstFileName), largestBytes };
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

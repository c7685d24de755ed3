import { dirname, join } from 'node:path/posix';
import { encoded } from '../../../shared/encoded';
import {
  after,
  isSuccess,
  type Kind,
  list,
  maybe,
  or,
  orNone,
  record,
  someWords,
  type TransferTask,
  transferApps,
  type VolumeFile,
  volumeFile,
  words,
} from '../../../shared/records';
import { splitName } from '../../files';
import { answerOf, readJson } from '../../http';
import { type Access, askAsUser, signatureFor } from '../access';
import { TransferError } from './attempts';
import type { Grant } from './signatures';
import { addressOf as addressInStorage, ServerError } from './storage';
import type { Uploaded } from './upload';

/** A grant as the chat server and the drive say it. */
const grantReply = after(
  record({
    filename: someWords,
    storage: or(words, ''),
    region: or(words, ''),
    bucket: or(words, ''),
    url: or(words, ''),
    credential: record({
      accessKeyId: someWords,
      accessKeySecret: someWords,
      securityToken: or(words, ''),
      /** For uploads: the address to report the finished file to, and a form with more about its place. */
      callback: maybe(record({ callbackUrl: someWords, callbackBody: someWords })),
    }),
  }),
  ({ filename, credential: { callback, ...credential }, ...place }) => ({
    grant: { ...place, ...credential, key: filename } satisfies Grant,
    callback,
  }),
);
const folder = record({ children: orNone(list(volumeFile), [] as VolumeFile[]) });
/** Where a file lies in its conversation. */
const sharedFile = record({ path: someWords, name: maybe(words) });

/** The object of an upload that has begun, and the path under which the chat server or drive will know it. */
export interface StoredObject {
  id: string;
  path: string;
}
export interface UploadGrant extends Grant {
  callbackUrl: string;
  callbackPath: string;
}

const FILE_NAME_TOO_LONG = 40003;

async function askServer<Answer>(says: Kind<Answer>, ...asked: Parameters<typeof askAsUser>) {
  const reply = await askAsUser(...asked);
  const answer = answerOf(says, reply);
  if (answer !== undefined) return answer;
  const { errorCode, error } = readJson(reply) ?? {};
  if (errorCode === FILE_NAME_TOO_LONG || String(error).includes('file name too long'))
    throw new TransferError('nameTooLong');
  if (String(error).includes('quota exceeded')) throw new TransferError('storageFull');
  throw new ServerError(reply.status, String(errorCode ?? ''));
}

export const isChat = ({ app }: TransferTask) => app === transferApps.chat;

/** The address that grants access to a task's file. */
function addressOf({ session: { chatUrl, cloudDriveUrl } }: Access, task: TransferTask, kind: string) {
  const volume = encoded(task.metadata.volume);
  return isChat(task)
    ? `${chatUrl}/rest/v1/channel/${volume}/${kind}/request`
    : `${cloudDriveUrl}/volume/${volume}/file/request`;
}

/** Asks for permission to upload a task's file. `begun` is the object of an earlier attempt, to continue with it. */
export async function grantUpload(access: Access, task: TransferTask, begun?: StoredObject): Promise<UploadGrant> {
  const { metadata, file } = task;
  const address = addressOf(access, task, metadata.fileType ?? 'image');
  const question = { name: file.name, ...(!isChat(task) && { path: metadata.path }), ...(begun && { base: begun }) };
  const url = begun ? `${address}?strategy=multipart` : address;
  const { grant, callback } = await askServer(grantReply, access, 'POST', url, question);
  const { callbackUrl = '', callbackBody = '' } = callback ?? {};
  const [, callbackPath] = /x:path=(.*\|\d+)/.exec(callbackBody) ?? [];
  const [, storage] = /x:storage=(\w+)&/.exec(callbackBody) ?? [];
  if (!callbackPath || !storage) throw new ServerError(400, 'no place for the file');
  return { ...grant, storage, key: begun?.id ?? grant.key, callbackUrl, callbackPath };
}

export async function grantDownload(access: Access, task: TransferTask) {
  const path = encoded(task.metadata.path ?? '');
  const address = `${addressOf(access, task, 'file')}?strategy=ali-oss-sts&path=${path}`;
  return (await askServer(grantReply, access, 'GET', address)).grant;
}

/** Servers need the object's address after uploads to S3, which reports it only for those in parts. */
function locationOf(grant: Grant) {
  const { origin, path } = addressInStorage(grant);
  return grant.storage === 'aws_s3' ? origin + path : undefined;
}

/** Reports a finished upload to the server, and answers the file's name and path there. */
export function confirmUpload(
  access: Access,
  task: TransferTask,
  grant: UploadGrant,
  uploaded: Uploaded,
): Promise<UploadInfo> {
  const { file, metadata } = task;
  const { size, location = locationOf(grant) } = uploaded;
  const says: Kind<UploadInfo> = isChat(task) ? sharedFile : volumeFile;
  return askServer(says, access, 'POST', grant.callbackUrl, {
    'x:region': grant.region,
    'x:volume': isChat(task) ? `chn:${metadata.volume}` : metadata.volume,
    'x:path': grant.callbackPath,
    'x:format': splitName(file.name)[1],
    'x:storage': grant.storage,
    bucket: grant.bucket,
    size,
    mimeType: file.type,
    object: grant.key,
    location,
  });
}

export type UploadInfo = NonNullable<TransferTask['uploadInfo']>;

/** Undefined where the server refuses: whoever may write in a folder may not always read there. */
const unlessRefused = <Answer>(answer: Promise<Answer>) =>
  answer.catch(error => {
    // Some servers refuse with status 200.
    if (error instanceof ServerError && error.status >= 200 && error.status < 500) return undefined;
    throw error;
  });

/** Of the entries with a file's name or a similar one, its own is among the newest. */
const MOST_LIKELY = 10;

/** The entry of a file whose upload was reported to the drive; undefined if that report didn't count. */
export async function findReported(access: Access, task: TransferTask, { id }: StoredObject) {
  const { volume, path = '' } = task.metadata;
  const parent = dirname(path);
  const address = `${access.session.cloudDriveUrl}/volume/${encoded(volume)}/file`;
  const listing = `${address}?path=${encoded(parent)}`;
  const { children = [] } = (await unlessRefused(askServer(folder, access, 'GET', listing))) ?? {};
  const [base, ending] = splitName(task.file.name);
  const similar = children
    .filter(({ type, name }) => type === 'regular' && name.includes(base || ending))
    .sort((a, b) => (b.lastUpdate ?? 0) - (a.lastUpdate ?? 0));
  for (const entry of similar.slice(0, MOST_LIKELY)) {
    const place = { ...task.metadata, path: join(parent, entry.name) };
    const grant = await unlessRefused(grantDownload(access, { ...task, metadata: place }));
    if (grant?.key === id) return entry;
  }
  return undefined;
}

/** A temporary address of a conversation's file. It needs no sign-in, unless the chat server keeps the file itself. */
export async function findFile(access: Access, channel: string, media: string) {
  const path = `/rest/v1/channel/${encoded(channel)}/file/url?path=${encoded(media)}`;
  const reply = await askAsUser(access, 'GET', access.session.chatUrl + path);
  if (reply.failure || !isSuccess(reply.status) || !URL.canParse(reply.body)) throw new ServerError(reply.status, '');
  const { body: url } = reply;
  return { url, headers: url.startsWith(`${access.session.chatUrl}/`) ? signatureFor(access.session, url) : {} };
}

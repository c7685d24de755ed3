import { desktop, drawable } from '../../../desktop/page';
import { type ComposerMode, messageSendState, transferApps } from '../../../shared/records';
import type { Dialogs } from '../../services/dialogs';
import { beforeLeaving } from '../../services/here';
import { VolumeApi } from '../../services/servers';
import { getMyLocalTenantConfig } from '../../services/session';
import { Toast } from '../../services/toast';
import {
  type Destination,
  measurePicture,
  pathFor,
  sendChatFile,
  sendChatImage,
  sendChatVideo,
  tellTooLarge,
  UploadTask,
  uploadDownloadManager,
} from '../../services/transfers';
import { formatDate } from '../../services/utils/dates';
import { fileKindLabel } from '../../services/utils/files';
import type { ActiveChannel, Work } from '../../store';
import { sendMsg } from '../../store/chat/sendMsg';
import type { MessageKey } from '../../texts';

/** Pictures above these limits are sent as files. */
const MOST_BYTES = 10 * 1024 * 1024;
const LONGEST_SIDE = 2560;
const PICTURE = /\.(?:png|jpe?g|bmp|gif)$/;
const VIDEO = /\.(?:mp4|MP4|[Oo]gg|web[mM])$/;

const refusals: Record<ComposerMode['kind'], MessageKey> = {
  whisper: 'noFilesInWhispers',
  burn: 'noFilesBurnAfterReading',
  reply: 'noFilesInReplies',
};
/** Some kinds of messages may only contain text. If this is one, tells the user so and answers true. */
export function refuse(kind?: ComposerMode['kind']) {
  if (kind) Toast.showTextWithKey(refusals[kind]);
  return Boolean(kind);
}

/** Sends a file as a picture, a video or a file, depending on its ending, if the enterprise allows it. */
export async function sendFile(file: File, to: Destination) {
  const { enable_image_send, enable_file_send } = getMyLocalTenantConfig();
  const isPicture = PICTURE.test(file.name);
  if ((isPicture ? enable_image_send : enable_file_send) === 0) return;
  if (file.size > uploadDownloadManager.upFileSizeMax) return tellTooLarge();
  if (isPicture && file.size <= MOST_BYTES) return sendChatImage(file, to);
  return VIDEO.test(file.name) ? sendChatVideo(file, to) : sendChatFile(file, to);
}

const isSmall = async (picture: File) => {
  const size = await measurePicture(picture);
  return picture.size <= MOST_BYTES && !(size && Math.max(size.width, size.height) > LONGEST_SIDE);
};

/** Sends a file that was chosen as a picture. */
export async function sendPicture(file: File, to: Destination) {
  if (await isSmall(file)) return sendChatImage(file, to);
  return file.size > uploadDownloadManager.upFileSizeMax ? tellTooLarge() : sendChatFile(file, to);
}

/**
 * Whether all of these can be inserted into the text: copied picture files that are small enough, and pictures without
 * a file.
 */
export async function areForText(files: readonly File[]) {
  const fits = async (file: File) =>
    !desktop.pathOf(file) || (PICTURE.test(file.name.toLowerCase()) && (await isSmall(file)));
  return (await Promise.all(files.map(fits))).every(Boolean);
}

const LOCAL = 'file:///';
/** The `source` of a picture in a text. */
export const sourceOf = async (picture: File) => LOCAL + (await pathFor(picture));

/** Names contain the time, and never repeat within a page. */
function getSendImageName(ending: string) {
  const time = Math.max(Date.now(), uploadDownloadManager.lastTimestamp + 1);
  uploadDownloadManager.lastTimestamp = time;
  return `IMG_${formatDate(new Date(time), 'yyyyMMddHHmmss')}${time % 1000}${ending}`;
}

/** Sends a picture from the text as a message of its own. */
export async function sendWrittenPicture(source: string, to: Destination) {
  const path = source.slice(LOCAL.length);
  const name = getSendImageName(/\.\w+$/.exec(path)?.[0] ?? '.png');
  const picture = await fetch(drawable(source)).then(reply => (reply.ok ? reply.blob() : undefined));
  if (!picture) return Toast.showTextWithKey('fileNotFound');
  if (picture.size > uploadDownloadManager.upFileSizeMax) return tellTooLarge();
  const file = { name, size: picture.size, type: picture.type, path };
  uploadDownloadManager.upload(UploadTask(file, transferApps.chat, { ...to, ...(await measurePicture(picture)) }));
}

/** Copies a file of the cloud drive into a conversation and sends it there. */
export const sendFromDrive =
  ({ volume, path, size }: NonNullable<Dialogs['chooseDriveFile']['answer']>, { id }: ActiveChannel): Work =>
  async dispatch => {
    const { path: media } = await beforeLeaving(VolumeApi.shareFileToChannel(volume, id, path));
    const name = media.slice(media.lastIndexOf('/') + 1);
    const file = { type: 'file/regular-file', category: fileKindLabel(name), name, size, media } as const;
    const state = await dispatch(sendMsg(file, id));
    if (state !== messageSendState.SUCCESSFUL) throw new Error('the file was not sent');
  };

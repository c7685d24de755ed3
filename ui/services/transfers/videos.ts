import { readable } from '../../../desktop/page';
import type { Message } from '../../../shared/records';
import { forEnterprise, here } from '../here';
import { logger } from '../logger';
import { files } from '../servers/files';
import { getUid } from '../session/identity';
import { encodePicture } from '../utils/encodePicture';
import { fileAddress } from '../utils/files';
import { postFile } from './localFiles';

/** How long a video's first picture is awaited when the video is sent, and when it is shown. */
const SENDING_MS = 5000;
const SHOWING_MS = 20_000;
const COVER_QUALITY = 0.1;

interface VideoFacts {
  width: number;
  height: number;
  /** Seconds. */
  duration: number;
  /** The first picture; none where it doesn't come in time. */
  frame?: Blob;
}

/** Looks into a video. Fails where this browser can't play it. */
export async function readVideo(source: string, limitMs = SENDING_MS): Promise<VideoFacts> {
  const video = document.createElement('video');
  try {
    const isThere = await new Promise<boolean>((resolve, reject) => {
      video.onloadeddata = () => resolve(true);
      video.onerror = () => reject(new Error(`Failed to extract the first frame: ${video.error?.message}`));
      setTimeout(resolve, limitMs, false);
      video.muted = true;
      video.preload = 'auto';
      video.src = source;
    });
    const { videoWidth: width, videoHeight: height } = video;
    const duration = Number.isFinite(video.duration) ? video.duration : 0;
    if (isThere && !width) throw new Error('only the sound can be played');
    if (!isThere) return { width, height, duration };
    const frame = await encodePicture(video, { width, height }, 'image/jpeg', COVER_QUALITY);
    return { width, height, duration, frame };
  } finally {
    video.removeAttribute('src');
    video.load(); // lets go of what has been loaded
  }
}

const nameOf = (channel: string, key: string) => `video_cover_${getUid()}_${channel}_${key}.jpeg`;

/** Keeps the first picture of a video that is being sent; answers its name. */
export async function keepCover(channel: string, frame: Blob) {
  const name = nameOf(channel, crypto.randomUUID());
  const place = await here.call('videoCover', { channel, name });
  if (!place?.address) return undefined;
  await postFile(place.address, frame);
  return name;
}

const making = new Map<string, Promise<string | undefined>>();
forEnterprise(() => making.clear());

/** Answers where the cover of this name lies, and makes it where there is none; undefined when it can't be had. */
function findCover(channel: string, name: string, source: string) {
  const find = async () => {
    const place = await here.call('videoCover', { channel, name });
    if (!place?.address) return place?.path;
    const { frame } = await readVideo(readable(source), SHOWING_MS);
    if (!frame) return undefined;
    await postFile(place.address, frame);
    return place.path;
  };
  const cover =
    making.get(name) ??
    find()
      .catch(error => void logger.warn('a video shows no cover:', error))
      .finally(() => making.delete(name));
  making.set(name, cover);
  return cover;
}

export const getChannelVideoCover = ({ id, channel, content, localPath }: Message<'media/video'>) =>
  findCover(
    channel,
    content.cover || nameOf(channel, id),
    localPath ? fileAddress(localPath) : files.requestVideoUrl(channel, content.media),
  );

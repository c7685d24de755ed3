import { desktop } from '../../../desktop/page';
import { here, whileHere } from '../here';
import { logger } from '../logger';
import { pause } from '../utils/waiting';

export async function postFile(address: string, bytes: Blob) {
  // `slice` drops the file's type: with one the browser would ask for permission first, by a request of its own.
  const reply = await fetch(address, { method: 'POST', body: bytes.slice() });
  if (!reply.ok) throw new Error(`the file was not taken: ${reply.status} ${await reply.text()}`);
}

/**
 * The path of a file that the user has given. What isn't on disk, such as a pasted picture, is written to a file first.
 */
export async function pathFor(file: File) {
  const known = desktop.pathOf(file);
  if (known) return known;
  const place = await here.call('expectFile', { name: file.name });
  if (!place) throw new Error('nobody takes the file');
  await postFile(place.address, file);
  return place.path;
}

/** Whether a message's file still exists at its path. The address of a pasted picture holds the picture itself. */
export const isOnDisk = async (path: string) =>
  path.startsWith('data:') || Boolean(await desktop.call('pathFacts', path));

const PAUSES_MS = [200, 400, 600];

/** Where a conversation's picture or recording lies on this machine; null when it can't be had. */
export async function findMedia(channel: string, media: string) {
  for (let tries = 0; ; tries++) {
    try {
      return (await here.call('chatMedia', { channel, media })) ?? null;
    } catch (error) {
      const pauseMs = PAUSES_MS[tries];
      if (pauseMs === undefined) {
        logger.warn('a picture or recording can’t be had:', error);
        return null;
      }
      await whileHere(pause(pauseMs));
    }
  }
}

import { desktop } from '../../../desktop/page';
import { here, whileHere } from '../here';
import { logger } from '../logger';
import { pause } from '../utils/waiting';

export async function postFile(address: string, bytes: Blob) {
  // A slice has no type: with one the browser would ask first whether it may.
  const reply = await fetch(address, { method: 'POST', body: bytes.slice() });
  if (!reply.ok) throw new Error(`the file was not taken: ${reply.status} ${await reply.text()}`);
}

/** Where a file lies; a pasted picture, or a file dropped out of another program, gets a place of its own. */
export async function pathFor(file: File) {
  const known = desktop.pathOf(file);
  if (known) return known;
  const place = await here.call('expect-file', { name: file.name });
  if (!place) throw new Error('nobody takes the file');
  await postFile(place.address, file);
  return place.path;
}

/** Whether a message's file is still where the message has it; a pasted picture is all in its address. */
export const isOnDisk = async (path: string) =>
  path.startsWith('data:') || Boolean(await desktop.call('path-facts', path));

const PAUSES_MS = [200, 400, 600];

/** Where a conversation's picture or recording lies on this machine; null when it can't be had. */
export async function findMedia(channel: string, media: string) {
  for (let tries = 0; ; tries++) {
    try {
      return (await here.call('chat-media', { channel, media })) ?? null;
    } catch (error) {
      if (tries === PAUSES_MS.length) {
        logger.warn('a picture or recording can’t be had:', error);
        return null;
      }
      await whileHere(pause(PAUSES_MS[tries]));
    }
  }
}

import { useEffect } from 'react';
import { drawable } from '../../desktop/page';
import { forEnterprise, whileHere } from './here';
import { Live, LiveValue, useLive, useLiveValue } from './live';
import { LocalDb } from './localDb';
import { logger } from './logger';
import { findPerson, loadPeople } from './people/people';
import { PlatformBridge } from './platformBridge';
import { getRoute } from './session/route';
import { useSession } from './session/useSession';

/** A picture that lies in the user's cache folder; its key is the address, a question mark and the picture's version. */
export interface ImageCacheEntry {
  /** "file:///" and the path. */
  local: string;
  /** The key that it was asked for. */
  remote: string;
  creationDate: number;
}

const NO_VERSION = '0000000000000';
const MOST_AT_ONCE = 7;
const MOST_HELD = 500;
/** Where the server had no picture it is asked again after this time. */
const RETRY_MS = 300_000;

/** The picture that is shown for an address, whatever its version; null where there is none. */
const shown = new Live<ImageCacheEntry | null>();
/** The pictures on disk, by their keys. */
const kept = new Map<string, ImageCacheEntry>();
const fetching = new Map<string, Promise<ImageCacheEntry | null>>();
const missing = new Map<string, number>();
/** Counted up to have every avatar on the screen look for its picture again. */
const rounds = new LiveValue(0);
let stored: Promise<void> | undefined;

/** For an element of this page; a file that was fetched again has another address. */
export const addressOf = ({ local, creationDate }: ImageCacheEntry) => `${drawable(local)}?${creationDate}`;

const sourceOf = (key: string) => key.slice(0, key.lastIndexOf('?'));

/** Reads all stored pictures before the first avatar is drawn; otherwise each would show an initial for a moment. */
async function loadStored() {
  try {
    const entries = await whileHere(LocalDb.getDb().then(db => db.getAll('avatar')));
    for (const entry of entries.sort((a, b) => a.creationDate - b.creationDate)) {
      shown.set(sourceOf(entry.remote), entry);
      // The server hadn't said what kind of file this is: it is shown, but fetched once more.
      if (!/\.octet-stream$/i.test(entry.local)) kept.set(entry.remote, entry);
    }
  } catch (error) {
    logger.error('the stored avatars could not be read', error);
  }
}

let running = 0;
let waiting: (() => void)[] = [];
async function inTurn<Result>(work: () => Promise<Result>) {
  if (running >= MOST_AT_ONCE) await new Promise<void>(start => waiting.push(start));
  else running++;
  try {
    return await work();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running--;
  }
}

/** The pictures drawn last, by their address: a row that comes back into sight shows its own in the same frame. */
const held = new Map<string, HTMLImageElement>();
function hold(entry: ImageCacheEntry) {
  const address = addressOf(entry);
  const image = held.get(address) ?? Object.assign(new Image(), { src: address });
  held.delete(address);
  held.set(address, image);
  if (held.size > MOST_HELD) held.delete([...held.keys()][0] as string);
  return image;
}

async function download(key: string) {
  try {
    const local = await inTurn(() => PlatformBridge.cacheImage(key, 'Avatar'));
    if (!local) return null;
    const entry = { local, remote: key, creationDate: Date.now() };
    kept.set(key, entry);
    await (await LocalDb.getDb()).write([['avatar', 'put', entry]]);
  } catch (error) {
    logger.error(`error in cache type: avatar, key: ${key}, cause:`, error);
  }
  return kept.get(key) ?? null;
}

/** Fetches a picture, once however many ask for it. */
function refresh(key: string) {
  const entry = fetching.get(key) ?? download(key).finally(() => fetching.delete(key));
  fetching.set(key, entry);
  return entry;
}

async function versionOf(userId: string) {
  if (!findPerson(userId)) await loadPeople([userId]);
  return findPerson(userId)?.update_time;
}

async function findNewest(source: string, userId?: string, lastUpdate?: string | number) {
  await (stored ??= loadStored());
  if (shown.get(source) === undefined) shown.set(source, null);
  const key = `${source}?${(userId ? await versionOf(userId) : lastUpdate) || NO_VERSION}`;
  const known = kept.get(key);
  if (known || performance.now() - (missing.get(key) ?? Number.NEGATIVE_INFINITY) < RETRY_MS) return known ?? null;
  const entry = await refresh(key);
  if (!entry) missing.set(key, performance.now());
  return entry;
}

async function showNewest(...avatar: Parameters<typeof findNewest>) {
  const entry = await findNewest(...avatar);
  // Once it is decoded it takes the initial's place without a flicker. A broken file is noticed where it is drawn.
  if (entry)
    await hold(entry)
      .decode()
      .catch(() => {});
  shown.set(avatar[0], entry);
}

const headOf = (userId: string, base = getRoute().tilo?.base_url) => (base ? `${base}/img/userhead/${userId}` : '');

/**
 * The picture of a person, a bot or an account: null where there is none, undefined until that is known. A stored one is
 * there at once; a newer version takes its place when it has come.
 */
export function useAvatarPicture(userId?: string, url?: string, version?: string | number) {
  const base = useSession(({ route }) => route.tilo?.base_url);
  const source = url || (userId ? headOf(userId, base) : '');
  const round = useLiveValue(rounds);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round looks again
  useEffect(() => {
    if (source) showNewest(source, userId, version).catch(error => logger.error('no avatar', error));
  }, [source, userId, version, round]);
  const picture = useLive(shown, source);
  return source ? picture : null;
}

export const ImageCache = {
  /** The file with somebody's picture, for the desktop's notices; fetched when it isn't here yet. */
  findAvatar: async (userId: string) => (await findNewest(headOf(userId), userId))?.local,

  /** To be called when a picture's file is gone or can't be drawn: fetches it once more. */
  async lose({ remote }: ImageCacheEntry) {
    const place = sourceOf(remote);
    shown.set(place, null);
    kept.delete(remote);
    if (missing.has(remote)) return;
    missing.set(remote, performance.now());
    shown.set(place, await refresh(remote));
  },
};

const lookAgain = () => rounds.set(rounds.get() + 1);

// What couldn't be fetched may come now.
addEventListener('online', () => {
  missing.clear();
  lookAgain();
});

forEnterprise(() => {
  stored = undefined;
  [running, waiting] = [0, []];
  for (const known of [kept, fetching, missing, held]) known.clear();
  shown.clear();
  lookAgain();
});

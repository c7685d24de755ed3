import { useEffect } from 'react';
import { desktop, drawable } from '../../desktop/page';
import { database } from './database';
import { Live, LiveValue, useLive, useLiveValue } from './live';
import { LocalDb } from './localDb';
import { logger } from './logger';
import { PlatformBridge } from './platformBridge';
import { getRoute } from './session/route';
import { useSession } from './session/useSession';

/** A picture that lies in the user's cache folder. */
export interface ImageCacheEntry {
  /** "file:///" and the path. */
  local: string;
  /** The key that it was asked for: its address, a question mark and its version. */
  remote: string;
  creationDate: number;
  expires_in?: number;
}

const NO_VERSION = '0000000000000';
const MOST_AT_ONCE = 7;
const MOST_HELD = 500;
/** Who has no picture is asked for one again after this time. */
const RETRY_MS = 300_000;

/** By its address without the version: the picture to show, null where there is none. */
const shown = new Live<ImageCacheEntry | null>();
/** By its key. */
const kept = new Map<string, ImageCacheEntry>();
const fetching = new Map<string, Promise<ImageCacheEntry | null>>();
const missing = new Map<string, number>();
/** By the person's id. */
const versions = new Map<string, Promise<string>>();
/** Every avatar looks again when it changes. */
const rounds = new LiveValue(0);
let stored: Promise<void> | undefined;

/** For an element of this page; a file that was fetched again has another address. */
export const addressOf = ({ local, creationDate }: ImageCacheEntry) => `${drawable(local)}?${creationDate}`;

const sourceOf = (key: string) => key.slice(0, key.lastIndexOf('?'));
/** The server didn't say what it is: better shown than not, and asked for once more at the next start. */
const isUntyped = ({ local }: ImageCacheEntry) => /\.octet-stream$/i.test(local);

/** All at once, before the first avatar is drawn: so none of them shows an initial for a moment. */
async function loadStored() {
  try {
    const entries = await (await LocalDb.getDb()).getAll('avatar');
    for (const entry of entries.sort((a, b) => a.creationDate - b.creationDate)) {
      shown.set(sourceOf(entry.remote), entry);
      if (!isUntyped(entry)) kept.set(entry.remote, entry);
    }
  } catch (error) {
    logger.error('the stored avatars could not be read', error);
  }
}

let askedIds: string[] = [];
let askedVersions: Promise<Map<string, string | null>> | undefined;
/** The directory is asked once for all avatars that are drawn together. */
function askVersion(id: string) {
  askedIds.push(id);
  askedVersions ??= Promise.resolve().then(async () => {
    const uids = askedIds;
    askedIds = [];
    askedVersions = undefined;
    const people = await database.query('findContactsByIds', { uids });
    return new Map(people.map(person => [String(person.id), person.update_time]));
  });
  const version = askedVersions.then(found => found.get(id) || NO_VERSION);
  versions.set(id, version);
  version.catch(() => versions.delete(id));
  return version;
}

let running = 0;
const waiting: (() => void)[] = [];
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
    const entry = { local, remote: key, creationDate: Date.now(), expires_in: 86_400_000 };
    kept.set(key, entry);
    // It takes the initial's place in one frame; a broken one shows itself where it is drawn.
    await hold(entry)
      .decode()
      .catch(() => {});
    await (await LocalDb.getDb()).write([['avatar', 'put', entry]]);
  } catch (error) {
    logger.error(`error in cache type: avatar, key: ${key}, cause:`, error);
  }
  return kept.get(key) ?? null;
}

/** Fetches a picture, once however many ask for it. */
function fetchOnce(key: string) {
  const entry = fetching.get(key) ?? download(key).finally(() => fetching.delete(key));
  fetching.set(key, entry);
  return entry;
}

async function show(source: string, userId?: string, lastUpdate?: string | number) {
  await (stored ??= loadStored());
  if (shown.get(source) === undefined) shown.set(source, null);
  const key = `${source}?${userId ? await (versions.get(userId) ?? askVersion(userId)) : lastUpdate || NO_VERSION}`;
  let entry = kept.get(key) ?? null;
  if (!entry && Date.now() - (missing.get(key) ?? 0) > RETRY_MS) {
    entry = await fetchOnce(key);
    if (entry) missing.delete(key);
    else missing.set(key, Date.now());
  }
  if (entry) hold(entry);
  shown.set(source, entry);
}

/**
 * The picture of a person, a bot or an account: null where there is none, undefined until that is known. A stored one is
 * there at once; a newer version takes its place when it has come.
 */
export function useAvatarPicture(userId?: string, url?: string, lastUpdate?: string | number) {
  const base = useSession(({ route }) => route.tilo?.base_url);
  const source = url || (userId && base ? `${base}/img/userhead/${userId}` : '');
  const round = useLiveValue(rounds);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round looks again
  useEffect(() => {
    if (source) show(source, userId, lastUpdate).catch(error => logger.error('no avatar', error));
  }, [source, userId, lastUpdate, round]);
  const picture = useLive(shown, source);
  return source ? picture : null;
}

export const ImageCache = {
  /** Where somebody's picture lies on this machine, for those outside the page; it is fetched where it must be. */
  async findAvatar(userId: string) {
    const source = `${getRoute().tilo?.base_url}/img/userhead/${userId}`;
    await show(source, userId);
    return shown.get(source)?.local;
  },

  /** Its file is gone or can't be drawn: it is fetched once more. */
  async lose({ remote }: ImageCacheEntry) {
    const source = sourceOf(remote);
    shown.set(source, null);
    kept.delete(remote);
    if (missing.has(remote)) return;
    missing.set(remote, Date.now());
    shown.set(source, await fetchOnce(remote));
  },

  /** Another enterprise has other people. */
  reInitData() {
    stored = undefined;
    for (const known of [kept, missing, versions]) known.clear();
    shown.clear();
    rounds.set(rounds.get() + 1);
  },
};

/** Something may have come that wasn't there before. */
function lookAgain() {
  missing.clear();
  versions.clear();
  rounds.set(rounds.get() + 1);
}
addEventListener('online', lookAgain);
desktop.on('res_contacts_init', ({ contacts_status }) => contacts_status === 'initSuccess' && lookAgain());

import { createHash, randomUUID } from 'node:crypto';
import { createReadStream, createWriteStream, mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { rename, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { makeSample } from './samples';

export const BUCKET = 'practice';

export interface StorageSettings {
  /** Which kind the next grants name: the same objects are reached by both. */
  kind: 'aws_s3' | 'ali_oss';
  /** Each transfer's speed; as fast as can be when left out. */
  bytesPerSecond?: number;
  /** The next transfer breaks off after so many bytes, once. */
  breakAfterBytes?: number;
  isFull?: boolean;
  /** Conversations' files lie at the chat server, which wants to know who fetches them; else anybody may, for a while. */
  isAtChat?: boolean;
  /** Nobody may ask which parts of an upload are there, or have them thrown away. */
  hidesParts?: boolean;
  /** Whoever asks for a part of an object gets the whole. */
  ignoresRanges?: boolean;
  /** Nobody is told beforehand how long an answer is. */
  hidesLength?: boolean;
  /** So many uploads fail after the answer to their end has begun: with an error in a 200. */
  failsLate?: number;
  /** It thinks so long before it answers that a part is there, and keeps idle connections for less. */
  thinksMs?: number;
}

export interface Credential {
  accessKeyId: string;
  accessKeySecret: string;
  securityToken: string;
}

/** Where the bytes of all files lie: a folder that lives as long as the platform, made when first used. */
export function makeStorage() {
  const settings: StorageSettings = { kind: 'aws_s3' };
  const credentials = new Map<string, Credential & { endsAt: number }>();
  let folder = '';

  const place = (...names: string[]) => {
    if (!folder) {
      folder = mkdtempSync(join(tmpdir(), 'practice-'));
      mkdirSync(join(folder, 'objects'));
      process.once('exit', clear);
    }
    return join(folder, ...names);
  };
  const clear = () => folder && rmSync(folder, { recursive: true, force: true });

  async function* slowly(body: AsyncIterable<Buffer>) {
    for await (const chunk of body) {
      if (settings.bytesPerSecond) await wait((chunk.length / settings.bytesPerSecond) * 1000);
      if (settings.breakAfterBytes !== undefined && (settings.breakAfterBytes -= chunk.length) < 0) {
        settings.breakAfterBytes = undefined;
        throw new Error('broken on request');
      }
      yield chunk;
    }
  }

  /** Writes beside the place and moves there at the end, so that nobody reads half a body; answers its checksum. */
  async function store(body: Iterable<Buffer> | AsyncIterable<Buffer>, placeOf: (etag: string) => string) {
    const written = place(`${randomUUID()}.part`);
    const hash = createHash('md5');
    const hashed = async function* () {
      for await (const chunk of body) {
        hash.update(chunk);
        yield chunk;
      }
    };
    try {
      await pipeline(hashed, createWriteStream(written, { highWaterMark: 4 << 20 }));
      const etag = hash.digest('hex').toUpperCase();
      await rename(written, placeOf(etag));
      return etag;
    } finally {
      await rm(written, { force: true });
    }
  }

  /** Objects have names made of their keys, which may be long or hold "..". */
  const nameOf = (key: string) => createHash('md5').update(key).digest('hex');
  const fileOf = (key: string) => place('objects', nameOf(key));
  /** A sample's key says what it holds: it is made when it is first asked for. */
  async function find(key: string) {
    const file = fileOf(key);
    const found = await stat(file).catch(() => undefined);
    const [, size, name] = /^samples\/(\d+)\/(.*)$/s.exec(key) ?? [];
    if (found || !name) return found && { file, size: found.size };
    await store(makeSample(name, Number(size)), () => file);
    return { file, size: (await stat(file)).size };
  }

  return {
    settings,
    place,
    slowly,
    store,
    nameOf,
    fileOf,
    find,
    sampleKey: (name: string, size: number) => `samples/${size}/${name}`,
    read: (file: string, range?: { start: number; end: number }) =>
      Readable.from(slowly(createReadStream(file, range)), { objectMode: false }),
    issue(): Credential {
      const made = { accessKeyId: randomUUID(), accessKeySecret: randomUUID(), securityToken: randomUUID() };
      credentials.set(made.accessKeyId, { ...made, endsAt: Date.now() + 3_600_000 });
      return made;
    },
    credential: (id: string) => credentials.get(id),
    /** Credentials given so far are refused from now on. */
    expireCredentials() {
      for (const credential of credentials.values()) credential.endsAt = 0;
    },
    close() {
      process.off('exit', clear);
      clear();
    },
  };
}
export type Storage = ReturnType<typeof makeStorage>;

/** What a "Range" header asks of so many bytes: nothing, a part, or one that isn't there. */
export function rangeOf(header: string | undefined, size: number) {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start > end ? 'missing' : { start, end };
}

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
  /** The kind of storage for the next uploads and downloads. Both kinds reach the same objects. */
  kind: 'aws_s3' | 'ali_oss';
  /** The speed of each transfer; unlimited if missing. */
  bytesPerSecond?: number;
  /** Breaks the next transfer once, after this many bytes. */
  breakAfterBytes?: number;
  isFull?: boolean;
  /**
   * Whether the chat server keeps the conversations' files itself. It then wants a token for them; otherwise anybody
   * can fetch them for a while.
   */
  isAtChat?: boolean;
  /** Refuses to list the parts of an upload, and to delete them. */
  hidesParts?: boolean;
  /** Sends the whole object when a part is asked for. */
  ignoresRanges?: boolean;
  /** Doesn't tell the length of its answers. */
  hidesLength?: boolean;
  /** How many uploads fail after the answer has begun: it has status 200, but contains an error. */
  failsLate?: number;
  /** What somebody between answers in its place, such as the sign-in page of a hotel. */
  inItsPlace?: { status: number; headers?: Record<string, string>; body?: string };
  /** How long it takes to confirm a part. It closes idle connections before that. */
  thinksMs?: number;
}

export interface Credential {
  accessKeyId: string;
  accessKeySecret: string;
  securityToken: string;
}

/** Stores the bytes of all files in a folder that exists as long as the platform. */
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

  /**
   * Writes a body under a temporary name and renames it at the end, so that nobody reads an incomplete one. Answers its
   * checksum.
   */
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

  /** Objects are stored under a hash of their key, since keys may be long or contain "..". */
  const nameOf = (key: string) => createHash('md5').update(key).digest('hex');
  const fileOf = (key: string) => place('objects', nameOf(key));
  /** A sample is generated from its key when it is first needed. */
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
    /** Refuses all credentials given so far. */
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

/** The part that a "Range" header asks for: undefined for the whole object, "missing" if there is no such part. */
export function rangeOf(header: string | undefined, size: number) {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start > end ? 'missing' : { start, end };
}

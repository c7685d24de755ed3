import { execFileSync } from 'node:child_process';
import { createHash, generateKeyPairSync, randomUUID, sign } from 'node:crypto';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { kindOf } from './samples';
import type { Storage } from './storage';
import type { StoredFile } from './world';

export interface ReleaseOptions {
  version: string;
  notes?: string;
  /** Whether users have to install it. */
  isRequired?: boolean;
  /** The files of the version by name. If missing, it is a program of one line. */
  files?: Record<string, string>;
  /** The hash of the Node that the release doesn't contain, because the installed version has it. */
  node?: string;
  /**
   * A flaw of the release: the archive was changed, cut short or removed, or the description is signed with another
   * key.
   */
  flaw?: 'changed' | 'shortened' | 'gone' | 'foreign';
}

const hashOf = (content: Buffer) => createHash('sha256').update(content).digest('hex');

/** Packs the files as a version's folder. */
function pack(version: string, files: Record<string, string>) {
  const stage = mkdtempSync(join(tmpdir(), 'release-'));
  try {
    const inside = join('tessaly', 'versions', version);
    for (const [name, content] of Object.entries(files)) {
      const file = join(stage, inside, name);
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, content);
    }
    return execFileSync('tar', ['-cJ', '-C', stage, inside], { maxBuffer: 2 ** 30 });
  } finally {
    rmSync(stage, { recursive: true, force: true });
  }
}

/** The releases in the client's update feed. A new one replaces the one before. */
export function makeReleases(storage: Storage) {
  const keys = generateKeyPairSync('ed25519');
  const platform = `${process.platform}_${process.arch}`;
  /** By their path in the feed. */
  let published = new Map<string, StoredFile>();

  async function put(name: string, content: Buffer) {
    const object = `releases/${randomUUID()}`;
    await storage.store([content], () => storage.fileOf(object));
    published.set(`${platform}/${name}`, { name, size: content.length, type: kindOf(name).type, object });
  }

  const announce = (signed: object, key = keys.privateKey) => {
    const signatures = [sign(null, Buffer.from(JSON.stringify(signed)), key).toString('base64')];
    return put('lastest.json', Buffer.from(JSON.stringify({ signed, signatures }))); // the channel's name is spelt so
  };

  return {
    /** The key that the client has to trust. */
    publicKey: keys.publicKey.export({ type: 'spki', format: 'pem' }) as string,
    find: (path: string) => published.get(path),

    async publish({ version, notes = '', files, node, flaw }: ReleaseOptions) {
      const whole = pack(version, files ?? { 'main.js': `console.log('${version}');\n` });
      const file = `tessaly-${version}.tar.xz`;
      const archives = [{ file, size: whole.length, sha256: hashOf(whole), node }];
      const key = flaw === 'foreign' ? generateKeyPairSync('ed25519').privateKey : keys.privateKey;
      published = new Map();
      if (flaw === 'changed') whole.fill(0, whole.length - 20, whole.length - 10);
      if (flaw !== 'gone') await put(file, flaw === 'shortened' ? whole.subarray(0, -100) : whole);
      await announce({ version, platform, releaseNotes: notes, archives }, key);
    },
    /** Publishes what the release command made into a folder. */
    async publishFolder(folder: string) {
      const read = (name: string) => readFileSync(join(folder, platform, name));
      const { signed } = JSON.parse(read('lastest.json').toString());
      published = new Map();
      for (const { file } of signed.archives) await put(file, read(file));
      await announce(signed);
      return { version: signed.version as string, notes: signed.releaseNotes as string };
    },
  };
}
export type Releases = ReturnType<typeof makeReleases>;

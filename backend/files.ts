import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** Replaces a file whole, so that a sudden end leaves the old or the new one; only the user can read it. */
export function writePrivateFile(file: string, data: string | Buffer, flush = false) {
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  const draft = `${file}.new`;
  writeFileSync(draft, data, { mode: 0o600, flush });
  renameSync(draft, file);
}

/** The file's content; undefined when there is none. */
export function readFileIfThere(file: string) {
  try {
    return readFileSync(file);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
    throw error;
  }
}

/** A secret of this installation: made at the first start, the same ever after. */
export function keepSecret(file: string, make: () => string) {
  const kept = readFileIfThere(file)?.toString();
  if (kept) return kept;
  const made = make();
  // On the disk before anything is written with it: what a lost secret locks stays locked.
  writePrivateFile(file, made, true);
  return made;
}

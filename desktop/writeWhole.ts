import { randomUUID } from 'node:crypto';
import { rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** Makes a file that is there whole or not at all: somebody may be reading the one that it replaces. */
export async function writeWhole(file: string, write: (draft: string) => Promise<unknown>) {
  const draft = join(dirname(file), `.${randomUUID()}`);
  try {
    await write(draft);
    await rename(draft, file);
  } catch (error) {
    await rm(draft, { force: true });
    throw error;
  }
}

import { cpSync, mkdirSync, readdirSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Creates the folders of an installed program, and answers the one for the version's files. */
export function installProgram(root: string, version = '3.5.0') {
  const folder = join(root, 'versions', version);
  mkdirSync(folder, { recursive: true });
  cpSync('tools/release/tessaly', join(root, 'tessaly'));
  symlinkSync(join('versions', version), join(root, 'current'));
  writeFileSync(join(folder, 'node'), `#!/bin/sh\nexec "${process.execPath}" "$@"\n`, { mode: 0o755 });
  return folder;
}

/** Copies the built program into a folder inside the repository, where it finds its packages. */
export function copyBuilt(folder: string) {
  for (const name of readdirSync('dist'))
    if (/\.(js|yml)$|^(build|chunks|icons)$/.test(name))
      cpSync(join('dist', name), join(folder, name), { recursive: true });
}

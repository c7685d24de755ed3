import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** A PATH with a `ping` that fails, as in many companies' networks. */
export function pathWithoutPings(home: string) {
  const folder = join(home, 'blocked');
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, 'ping'), '#!/bin/sh\necho 100% packet loss\nexit 1\n', { mode: 0o755 });
  return `${folder}:${process.env.PATH}`;
}

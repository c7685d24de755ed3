import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** The search path of programs in a network where pings are blocked, as in many companies. */
export function pathWithoutPings(home: string) {
  const folder = join(home, 'blocked');
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, 'ping'), '#!/bin/sh\necho 100% packet loss\nexit 1\n', { mode: 0o755 });
  return `${folder}:${process.env.PATH}`;
}

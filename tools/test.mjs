// Everything that CI runs; `npx vitest FILE` runs one file while working.
import { spawnSync } from 'node:child_process';
import { forTests, setUp } from './setup.mjs';

await setUp(forTests);
for (const [tool, ...args] of [
  ['node_modules/.bin/tsc', '-b'],
  ['node_modules/.bin/biome', 'ci'],
  [process.execPath, 'tools/layers.mjs'],
  ['node_modules/.bin/vitest', 'run'],
]) {
  const { status } = spawnSync(tool, args, { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

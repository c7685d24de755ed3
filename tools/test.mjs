// Everything that CI runs; `npx vitest FILE` runs one file while working.
import { spawnSync } from 'node:child_process';
import { forTests, setUp } from './setup.mjs';

setUp(forTests);
for (const [tool, ...args] of [
  ['tsc', '-b'],
  ['biome', 'ci'],
  ['vitest', 'run'],
]) {
  const { status } = spawnSync(`node_modules/.bin/${tool}`, args, { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

// Brings the program up on a fresh machine. TESSALY_CONFIG names a real platform's settings; without it there is a practice one.
import { spawn } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { forProgram, setUp } from './setup.mjs';

await setUp(forProgram);
await import('./build.mjs');

const home = resolve(
  process.env.TESSALY_HOME ?? join(process.env.XDG_DATA_HOME ?? join(homedir(), '.local/share'), 'Tessaly'),
);
mkdirSync(home, { recursive: true, mode: 0o700 });
const env = { ...process.env, TESSALY_HOME: home, MALLOC_ARENA_MAX: '2' }; // as the release's launcher

if (!env.TESSALY_CONFIG) {
  const { stringify } = await import('yaml');
  const { printAccounts, startPractice } = await import('./practice.mjs');
  const { facts } = await startPractice();
  env.TESSALY_CONFIG = join(home, 'practice.yml');
  writeFileSync(env.TESSALY_CONFIG, stringify(facts.settings), { mode: 0o600 });
  printAccounts(facts);
}

// After a sign-out the program continues in another process, which is in the same group and keeps the pipe open.
const program = spawn(process.execPath, ['dist/main.js', ...process.argv.slice(2)], {
  stdio: ['ignore', 'inherit', 'pipe'],
  env,
  detached: true,
});
program.stderr.pipe(process.stderr);
program.on('close', code => process.exit(code ?? 0));
// npm's signals reach this process because package.json replaces the shell by it.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.kill(-program.pid));

import { type ChildProcessByStdio, spawn } from 'node:child_process';
import type { Readable } from 'node:stream';
import { build } from 'vite';
import type { PlatformFacts } from './platform';
import { controlAt } from './platform/remote';

/** Runs a TypeScript file in its own process. Its first line of output means that it is ready. */
export async function startScript(
  file: string,
  options: { args?: string[]; env?: Record<string, string>; stderr?: 'inherit' | 'pipe' } = {},
) {
  const name = file.replace(/\W+/g, '-');
  const outDir = 'dist/scripts';
  const output = { entryFileNames: `${name}.js`, chunkFileNames: `${name}-[hash].js` };
  await build({
    configFile: false,
    logLevel: 'warn',
    build: { ssr: file, outDir, emptyOutDir: false, target: 'node20', rollupOptions: { output } },
  });
  const script = spawn(process.execPath, [`${outDir}/${name}.js`, ...(options.args ?? [])], {
    stdio: ['ignore', 'pipe', options.stderr ?? 'inherit'],
    env: { ...process.env, ...options.env },
  }) as ChildProcessByStdio<null, Readable, Readable | null>;
  const firstLine = await new Promise<string>((resolve, reject) => {
    script.stdout.once('data', data => resolve(String(data).trim()));
    script.once('exit', code => reject(new Error(`${file} ended with ${code}`)));
  });
  return { script, firstLine };
}

/** A practice platform in its own process, as users have it, but without colleagues who write by themselves. */
export async function startPlatformScript(people: number) {
  const args = ['--people', String(people), '--quiet'];
  const { script, firstLine } = await startScript('testing/platform/main.ts', { args });
  const facts: PlatformFacts = JSON.parse(firstLine);
  return { facts, control: controlAt(facts.addresses.control), stop: () => script.kill() };
}

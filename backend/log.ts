import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import { getEnvironmentData, setEnvironmentData } from 'node:worker_threads';

const LEVELS = ['debug', 'info', 'warn', 'error'] as const;
type Level = (typeof LEVELS)[number];
const MAX_BYTES = 10 * 1024 * 1024;

interface Target {
  file?: string;
  lowest: Level;
}

// Threads that are started later write to the same file.
const TARGET = 'log';
let { file, lowest } = (getEnvironmentData(TARGET) as Target | undefined) ?? ({ lowest: 'warn' } as Target);

/** Lines before this call go to the console alone. */
export function openLog(path: string, level: Level) {
  mkdirSync(dirname(path), { recursive: true });
  if ((statSync(path, { throwIfNoEntry: false })?.size ?? 0) > MAX_BYTES) renameSync(path, `${path}.old`);
  file = path;
  lowest = level;
  setEnvironmentData(TARGET, { file, lowest });
}

/** An error's own words alone: error objects of HTTP and storage clients carry tokens and keys. */
export function describe(detail: unknown) {
  if (!(detail instanceof Error)) return typeof detail === 'string' ? detail : JSON.stringify(detail);
  const code = (detail as { code?: unknown }).code;
  return `${detail.stack ?? detail.message}${code === undefined ? '' : ` (${code})`}`;
}

function write(level: Level, text: string, detail?: unknown) {
  if (LEVELS.indexOf(level) < LEVELS.indexOf(lowest)) return;
  const line = `${new Date().toISOString()} ${level} ${text}${detail === undefined ? '' : ` ${describe(detail)}`}\n`;
  // Written at once, so that the last line survives a sudden end.
  if (file) appendFileSync(file, line);
  else process.stderr.write(line);
}

export const log = {
  debug: (text: string, detail?: unknown) => write('debug', text, detail),
  info: (text: string, detail?: unknown) => write('info', text, detail),
  warn: (text: string, detail?: unknown) => write('warn', text, detail),
  error: (text: string, detail?: unknown) => write('error', text, detail),
};

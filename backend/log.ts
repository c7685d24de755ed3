import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import { getEnvironmentData, isMainThread, setEnvironmentData } from 'node:worker_threads';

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

/** Written at once, so that the last line survives a sudden end. A full file makes room for a new one. */
function append(path: string, line: string) {
  const size = statSync(path, { throwIfNoEntry: false })?.size ?? 0;
  if (isMainThread && size > MAX_BYTES) renameSync(path, `${path}.old`);
  appendFileSync(path, line, { mode: 0o600 });
}

function write(level: Level, text: string, detail?: unknown) {
  if (LEVELS.indexOf(level) < LEVELS.indexOf(lowest)) return;
  const start = `${new Date().toISOString()} ${level} ${text}`;
  try {
    const line = `${start}${detail === undefined ? '' : ` ${describe(detail)}`}\n`;
    if (file) append(file, line);
    else process.stderr.write(line);
  } catch (error) {
    // A full disk or an unreadable detail must not end what the line tells of.
    process.stderr.write(`${start} (not in the log file: ${(error as Error).message})\n`);
  }
}

// A terminal that was closed would otherwise answer each line with a failure that is worth a line.
process.stderr.on('error', () => {});

export const log = {
  debug: (text: string, detail?: unknown) => write('debug', text, detail),
  info: (text: string, detail?: unknown) => write('info', text, detail),
  warn: (text: string, detail?: unknown) => write('warn', text, detail),
  error: (text: string, detail?: unknown) => write('error', text, detail),
};

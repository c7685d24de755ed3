import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import { getEnvironmentData, isMainThread, setEnvironmentData } from 'node:worker_threads';
import { reportUnreadable } from '../shared/records';

const LEVELS = ['debug', 'info', 'warn', 'error'] as const;
type Level = (typeof LEVELS)[number];
const MAX_BYTES = 10 * 1024 * 1024;

interface Target {
  file?: string;
  lowest: Level;
}

// Passed on to threads that are started later, so that they write to the same file.
const TARGET = 'log';
let { file, lowest } = (getEnvironmentData(TARGET) as Target | undefined) ?? ({ lowest: 'warn' } as Target);

/** Sets the file. Before this call lines go only to the console. */
export function openLog(path: string, level: Level) {
  mkdirSync(dirname(path), { recursive: true });
  file = path;
  lowest = level;
  setEnvironmentData(TARGET, { file, lowest });
}

/**
 * Only the message and code of an error, because the error objects of HTTP and storage clients contain tokens and keys.
 */
export function describe(detail: unknown) {
  if (!(detail instanceof Error)) return typeof detail === 'string' ? detail : JSON.stringify(detail);
  const code = (detail as { code?: unknown }).code;
  return `${detail.stack ?? detail.message}${code === undefined ? '' : ` (${code})`}`;
}

/** Written synchronously, so that the last line is there after a crash. A full file is renamed and a new one begun. */
function append(path: string, line: string) {
  const size = statSync(path, { throwIfNoEntry: false })?.size ?? 0;
  if (isMainThread && size > MAX_BYTES) renameSync(path, `${path}.old`);
  appendFileSync(path, line, { mode: 0o600 });
}

function write(level: Level, text: string, detail?: unknown) {
  if (LEVELS.indexOf(level) < LEVELS.indexOf(lowest)) return;
  const start = `${new Date().toISOString()} ${level} ${text}`;
  try {
    const line = `${start}${detail === undefined ? '' : ` ${describe(detail)}`}`;
    if (file) append(file, `${line}\n`);
    else console.error(line);
  } catch (error) {
    // The log must not fail because the disk is full or a detail can't be written as text.
    process.stderr.write(`${start} (not in the log file: ${(error as Error).message})\n`);
  }
}

// If the terminal was closed, each line would cause an error that is logged itself.
process.stderr.on('error', () => {});

export const log = {
  debug: (text: string, detail?: unknown) => write('debug', text, detail),
  info: (text: string, detail?: unknown) => write('info', text, detail),
  warn: (text: string, detail?: unknown) => write('warn', text, detail),
  error: (text: string, detail?: unknown) => write('error', text, detail),
};

reportUnreadable(log.warn);

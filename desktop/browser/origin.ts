import { createReadStream, readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { driveOf, factsOf } from '../drives';
import { drawable, served } from '../page/addresses';

/** Our pages' address: a name that is never looked up, since the browser asks us for all that lies below it. */
export const ORIGIN = 'http://tessaly.localhost';

export interface Reply {
  status: number;
  headers: Record<string, string>;
  body?: Buffer | string;
}

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.bmp': 'image/bmp',
  '.ico': 'image/x-icon',
  '.mp4': 'video/mp4',
  '.m4v': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain; charset=utf-8',
};

const typeOf = (file: string) => TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream';

/** A longer part goes out in several: each crosses the pipe as one text. */
export const SLICE_BYTES = 4 * 1024 * 1024;

/** The first and last byte asked for; undefined where the whole is wanted. */
export function rangeOf(header: string | undefined, size: number): [first: number, last: number] | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  const first = from ? Number(from) : Math.max(0, size - Number(to));
  const last = from && to ? Number(to) : size - 1;
  return [first, Math.min(last, size - 1, first + SLICE_BYTES - 1)];
}

/** Reads a file, or the part of it that the range names. */
export async function readFileReply(file: string, range?: string): Promise<Reply> {
  const info = await factsOf(file).catch(() => undefined);
  if (!info?.isFile()) return { status: 404, headers: {} };
  const headers: Record<string, string> = { 'content-type': typeOf(file), 'accept-ranges': 'bytes' };
  const part = rangeOf(range, info.size);
  if (part && part[0] > part[1]) return { status: 416, headers: { 'content-range': `bytes */${info.size}` } };
  const drive = driveOf(file);
  if (!part) return { status: 200, headers, body: await drive(() => readFile(file)) };
  const [start, end] = part;
  const body = await drive(() => buffer(createReadStream(file, { start, end })));
  return { status: 206, headers: { ...headers, 'content-range': `bytes ${start}-${end}/${info.size}` }, body };
}

/** Where one of the built pages' files lies. */
const pageFile = (folder: string, path: string) => join(folder, normalize(decodeURIComponent(path)));

/** Read at once: a window asks for dozens of these small files, and everything else that it asks stands behind them. */
export function readPageFile(folder: string, path: string): Reply {
  const file = pageFile(folder, path);
  try {
    return { status: 200, headers: { 'content-type': typeOf(file) }, body: readFileSync(file) };
  } catch {
    return { status: 404, headers: {} };
  }
}

/** What a page's address names: a file on disk, or something that a server has to be asked for. */
export function sourceOf(address: string, pages: string): { file: string } | { url: string } {
  const { href, origin, pathname } = new URL(drawable(address), ORIGIN);
  if (origin !== ORIGIN) return { url: href };
  if (pathname.startsWith(served.media)) return { url: decodeURIComponent(pathname.slice(served.media.length)) };
  if (pathname.startsWith(served.file)) return { file: decodeURIComponent(pathname.slice(served.file.length)) };
  return { file: pageFile(pages, pathname) };
}

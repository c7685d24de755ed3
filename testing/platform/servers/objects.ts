import { createHash, randomUUID } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { setTimeout as wait } from 'node:timers/promises';
import type { CallRecord } from '../dispatcher';
import { readSignature, type StorageRequest } from '../signatures';
import { rangeOf, type Storage } from '../storage';

const CLOCKS_MAY_DIFFER_MS = 900_000;
/** Lets pages of other sites use the storage. */
const OPEN_TO_PAGES = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': '*',
  'Access-Control-Expose-Headers': 'ETag',
};
const xml = (text: string) => text.replace(/[<>&]/g, sign => `&#${sign.charCodeAt(0)};`);

class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
  ) {
    super(code);
  }
}
const refuse = (status: number, code: string) => () => Promise.reject(new Refusal(status, code));

function check(storage: Storage, request: StorageRequest) {
  const found = readSignature(request);
  if (!found) throw new Refusal(403, 'AccessDenied');
  const { id, signature, sign, at, token, isOss } = found;
  const credential = storage.credential(id);
  if (!credential) throw new Refusal(403, 'InvalidAccessKeyId');
  if (!(Math.abs(Date.now() - at) < CLOCKS_MAY_DIFFER_MS)) throw new Refusal(403, 'RequestTimeTooSkewed');
  if (sign(credential.accessKeySecret) !== signature) throw new Refusal(403, 'SignatureDoesNotMatch');
  if (token !== credential.securityToken) throw new Refusal(403, isOss ? 'InvalidSecurityToken' : 'InvalidToken');
  if (credential.endsAt <= Date.now())
    throw isOss ? new Refusal(403, 'SecurityTokenExpired') : new Refusal(400, 'ExpiredToken');
}

/** Amazon S3 and Alibaba OSS at one address, `{url}/{bucket}/{key}`. */
export function objects(storage: Storage, note: (record: CallRecord) => void) {
  async function store(request: IncomingMessage, placeOf: (etag: string) => string) {
    const { isFull, thinksMs } = storage.settings;
    if (isFull) throw new Refusal(507, 'StorageFull');
    const etag = await storage.store(storage.slowly(request), placeOf);
    if (thinksMs) await wait(thinksMs);
    return etag;
  }

  /**
   * Answers the requests of an upload in parts. It is a folder in which each part is a file, named after number and
   * checksum.
   */
  async function answerUpload(request: IncomingMessage, { path, query }: StorageRequest, key: string) {
    const folder = storage.place(`${storage.nameOf(key)}-${query.get('uploadId')?.replace(/[^\w-]/g, '')}`);
    const names = await readdir(folder).catch(refuse(404, 'NoSuchUpload'));
    const parts = new Map(names.map(name => name.split('-')).map(([number, etag]) => [Number(number), etag]));
    const fileOf = (number: number) => `${folder}/${number}-${parts.get(number)}`;

    if (storage.settings.hidesParts && /^(GET|DELETE)$/.test(request.method ?? ''))
      throw new Refusal(403, 'AccessDenied');
    if (request.method === 'DELETE') {
      await rm(folder, { recursive: true });
      return { status: 204 };
    }
    if (request.method === 'PUT') {
      const number = Number(query.get('partNumber'));
      const before = parts.has(number) && fileOf(number);
      const etag = await store(request, etag => `${folder}/${number}-${etag}`);
      if (before && !before.endsWith(etag)) await rm(before);
      return { headers: { ETag: `"${etag}"` } };
    }
    if (request.method === 'GET') {
      const after = [...parts]
        .sort(([a], [b]) => a - b)
        .filter(([number]) => number > Number(query.get('part-number-marker')));
      const page = after.slice(0, 1000);
      const list = page.map(async ([number, etag]) => {
        const { size } = await stat(fileOf(number));
        return `<Part><PartNumber>${number}</PartNumber><ETag>"${etag}"</ETag><Size>${size}</Size></Part>`;
      });
      const next = `<NextPartNumberMarker>${page.at(-1)?.[0] ?? 0}</NextPartNumberMarker>`;
      const isCut = `<IsTruncated>${page.length < after.length}</IsTruncated>`;
      return { body: `<ListPartsResult>${isCut}${next}${(await Promise.all(list)).join('')}</ListPartsResult>` };
    }
    let wanted = '';
    for await (const chunk of request) wanted += chunk;
    const chosen = wanted
      .split('</Part>')
      .slice(0, -1)
      .map(part => {
        const number = Number(/<PartNumber>(\d+)/.exec(part)?.[1]);
        if (/<ETag>\W*(?:quot;|34;)?(\w+)/.exec(part)?.[1] !== parts.get(number)) throw new Refusal(400, 'InvalidPart');
        return fileOf(number);
      });
    if (!chosen.length) throw new Refusal(400, 'MalformedXML');
    if (storage.settings.failsLate) {
      storage.settings.failsLate--;
      return { body: '<Error><Code>InternalError</Code></Error>' };
    }
    const joined = async function* () {
      for (const file of chosen) yield* createReadStream(file, { highWaterMark: 1 << 20 });
    };
    await storage.store(joined(), () => storage.fileOf(key));
    const etag = `${createHash('md5').update(chosen.join()).digest('hex')}-${chosen.length}`;
    await writeFile(`${storage.fileOf(key)}.etag`, etag);
    await rm(folder, { recursive: true });
    const place = `<Location>http://${request.headers.host}${xml(path)}</Location><ETag>"${etag}"</ETag>`;
    return { body: `<CompleteMultipartUploadResult>${place}</CompleteMultipartUploadResult>` };
  }

  async function answerObject(request: IncomingMessage, response: ServerResponse, key: string) {
    const object = await storage.find(key);
    if (!object) throw new Refusal(404, 'NoSuchKey');
    const { file, size } = object;
    const etag = `"${await readFile(`${file}.etag`, 'utf8').catch(() => storage.nameOf(key))}"`;
    if (request.headers['if-match'] && request.headers['if-match'] !== etag)
      throw new Refusal(412, 'PreconditionFailed');
    const range = storage.settings.ignoresRanges ? undefined : rangeOf(request.headers.range, size);
    if (range === 'missing')
      return {
        status: 416,
        headers: { 'Content-Range': `bytes */${size}` },
        body: '<Error><Code>InvalidRange</Code></Error>',
      };
    const isTold = !storage.settings.hidesLength || request.method === 'HEAD';
    response.writeHead(range ? 206 : 200, {
      ...OPEN_TO_PAGES,
      ...(isTold && { 'Content-Length': range ? range.end - range.start + 1 : size }),
      ETag: etag,
      ...(range && { 'Content-Range': `bytes ${range.start}-${range.end}/${size}` }),
    });
    if (request.method === 'HEAD' || !size) response.end();
    else await pipeline(storage.read(file, range), response);
    return undefined;
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const [path, search] = (request.url ?? '/').split('?');
    const { method = 'GET', headers } = request;
    const asked = { method, path, query: new URLSearchParams(search), headers };
    if (storage.settings.inItsPlace) return storage.settings.inItsPlace;
    if (method === 'OPTIONS')
      return {
        status: 204,
        headers: { 'Access-Control-Allow-Headers': headers['access-control-request-headers'] ?? '*' },
      };
    check(storage, asked);
    // Some libraries add checksums within the body. Stored as it is, the file would be broken.
    if (headers['content-encoding']?.includes('aws-chunked')) throw new Refusal(501, 'NotImplemented');
    const key = decodeURIComponent(path).split('/').slice(2).join('/');

    if (method === 'POST' && asked.query.has('uploads')) {
      const id = randomUUID();
      await mkdir(storage.place(`${storage.nameOf(key)}-${id}`));
      return { body: `<InitiateMultipartUploadResult><UploadId>${id}</UploadId></InitiateMultipartUploadResult>` };
    }
    if (asked.query.has('uploadId')) return answerUpload(request, asked, key);
    if (method !== 'PUT') return answerObject(request, response, key);
    const etag = await store(request, () => storage.fileOf(key));
    await writeFile(`${storage.fileOf(key)}.etag`, etag);
    return { headers: { ETag: `"${etag}"` } };
  }

  return async (request: IncomingMessage, response: ServerResponse) => {
    const path = (request.url ?? '/').split('?')[0];
    const record: CallRecord = {
      at: Date.now(),
      server: 'objects',
      endpoint: `${request.method} object`,
      path,
      userAgent: request.headers['user-agent'],
      status: 0,
    };
    note(record);
    if (storage.settings.thinksMs) response.setHeader('Keep-Alive', 'timeout=2');
    try {
      const reply: { status?: number; headers?: object; body?: string } | undefined = await answer(request, response);
      if (reply) {
        const length = { 'Content-Length': Buffer.byteLength(reply.body ?? '') };
        response.writeHead(reply.status ?? 200, { ...OPEN_TO_PAGES, ...length, ...reply.headers }).end(reply.body);
      }
    } catch (error) {
      if (!(error instanceof Refusal) || response.headersSent) return void response.destroy();
      record.reason = error.code;
      // The rest of the body is read. Otherwise the caller would get a broken connection instead of the answer.
      request.resume();
      response
        .writeHead(error.status, OPEN_TO_PAGES)
        .end(`<Error><Code>${error.code}</Code><Message>${error.code}</Message></Error>`);
    } finally {
      record.status = response.statusCode;
      record.sentAt = Date.now();
    }
  };
}

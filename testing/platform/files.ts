import { randomUUID } from 'node:crypto';
import { Refusal, Reply } from './endpoints';
import { kindOf, sampleSize } from './samples';
import { BUCKET, rangeOf, type Storage } from './storage';
import type { Channel, StoredFile } from './world';

const LONGEST_NAME = 255;

interface Upload {
  /** "chn:" with a conversation's id, or a volume's id. */
  volume: string;
  name: string;
  path: string;
}

/** The fields that a client sends after its upload to the object storage. */
export const uploaded = {
  'x:region': 'text',
  'x:volume': 'text',
  'x:path': 'text',
  'x:format': 'text',
  'x:storage': 'text',
  bucket: 'text',
  size: 'number',
  mimeType: 'text?',
  object: 'text',
  location: 'text?',
} as const;

/** The files of conversations and the drive, with their uploads. */
export function makeFiles(storage: Storage, now: () => number) {
  /** By the name of the object. */
  const uploads = new Map<string, Upload>();

  const grant = (object: string) => ({
    filename: object,
    storage: storage.settings.kind,
    region: 'here',
    bucket: BUCKET,
    credential: storage.issue(),
  });
  /** The digits make paths of files with the same name differ. */
  const pathOf = (name: string, at: number) => `/${new Date(at).toISOString().slice(0, 7)}/${name}|${at}`;

  /** A file whose bytes are generated when they are first needed; `wanted` is the size of a picture or text. */
  function sample(name: string, wanted = 2000): StoredFile {
    const size = sampleSize(name, wanted);
    return { name, size, type: kindOf(name).type, object: storage.sampleKey(name, size) };
  }

  return {
    sample,
    /** Adds such a file to a conversation. */
    addSample({ files }: Channel, name: string, at: number, wanted?: number) {
      const file = sample(name, wanted);
      const path = pathOf(name, at);
      files.set(path, file);
      return { name, size: file.size, media: path };
    },
    find({ files, id }: Channel, path: string) {
      const file = files.get(path);
      if (!file) throw new Refusal(404, `no file ${path} in ${id}`);
      return file;
    },
    /** Adds a copy of a file to a conversation. Clients show the end of the path as its name. */
    keep({ files }: Channel, file: StoredFile) {
      const path = `/${now()}/${file.name}`;
      files.set(path, file);
      return path;
    },

    /** Grants an upload, either for a new object or to continue an earlier one. */
    grantUpload(
      upload: Omit<Upload, 'path'> & { path?: string },
      base: { id?: unknown; path?: unknown } | undefined,
      { url, callbackUrl }: { url: string; callbackUrl: string },
    ) {
      if (upload.name.length > LONGEST_NAME)
        throw new Refusal(400, 'file name too long', { errorCode: 40003, error: 'file name too long' });
      const object = base ? String(base.id) : `${new Date().toISOString().slice(0, 7)}/${randomUUID()}`;
      const known = uploads.get(object);
      if (base && (known?.path !== base.path || known?.volume !== upload.volume))
        throw new Refusal(404, `no upload of ${object} to ${base.path}`);
      const { path } = known ?? { path: upload.path ?? pathOf(upload.name, now()) };
      uploads.set(object, { ...upload, path });
      const given = grant(object);
      const callbackBody = `x:path=${path}&x:storage=${given.storage}&x:region=${given.region}`;
      return { ...given, url, credential: { ...given.credential, callback: { callbackUrl, callbackBody } } };
    },
    grantDownload: ({ object }: StoredFile, url: string) => ({ ...grant(object), url }),

    /** Accepts an upload as finished if its bytes are there. */
    async finishUpload(
      volume: string,
      body: { object: string; size: number; mimeType?: string; location?: string; 'x:path': string },
    ) {
      if (storage.settings.kind === 'aws_s3' && !body.location?.endsWith(body.object))
        throw new Refusal(400, `${body.location} is not where ${body.object} lies`);
      const upload = uploads.get(body.object);
      if (upload?.volume !== volume || upload.path !== body['x:path'])
        throw new Refusal(400, `no upload of ${body.object} to ${volume} ${body['x:path']}`);
      const stored = await storage.find(body.object);
      if (stored?.size !== body.size)
        throw new Refusal(400, `the storage holds ${stored?.size ?? 'no'} bytes of ${body.object}, not ${body.size}`);
      const { name, path } = upload;
      const file: StoredFile = { name, size: body.size, type: body.mimeType || kindOf(name).type, object: body.object };
      return { path, file };
    },

    /** The file's bytes, all or the requested part. */
    async send({ object, type }: StoredFile, headers: Record<string, string | undefined>) {
      const found = await storage.find(object);
      if (!found) throw new Refusal(404, `the bytes of ${object} are gone`);
      const { file, size } = found;
      const range = rangeOf(headers.range, size);
      if (range === 'missing') throw new Refusal(416, 'no such range', {}, { 'Content-Range': `bytes */${size}` });
      return new Reply(range ? 206 : 200, storage.read(file, range), {
        'Content-Type': type,
        'Content-Length': String(range ? range.end - range.start + 1 : size),
        'Accept-Ranges': 'bytes',
        'Access-Control-Allow-Origin': '*',
        ...(range && { 'Content-Range': `bytes ${range.start}-${range.end}/${size}` }),
      });
    },
  };
}
export type Files = ReturnType<typeof makeFiles>;

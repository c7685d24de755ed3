/*
 * Runs file transfers against a started platform with the real S3 and OSS libraries, from the
 * grant through the upload and the report to the download. All tests share one platform, one
 * session and the group with the sample files. Storage settings outlast the test that makes them,
 * so the order of the steps matters, above all in the last test, which switches faults on and off
 * one after the other.
 */
import { createHash, randomBytes } from 'node:crypto';
import { S3Client } from '@aws-sdk/client-s3';
import { Upload } from '@aws-sdk/lib-storage';
import OSS from 'ali-oss';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn } from '../signIn';
import { type Platform, startPlatform } from '.';

let platform: Platform;
let chat: string;
let headers: Record<string, string>;
let group: string;
beforeAll(async () => {
  platform = await startPlatform();
  const session = await signIn(platform);
  chat = session.route.chat?.base_url ?? '';
  headers = { authorization: session.access_token, 'X-Bexa-Current-Enterprise': String(session.currentEnterprise) };
  const known = await platform.control.conversations(platform.accounts[0].login);
  group = known.find(({ name }) => name === '文件样例')?.id ?? '';
});
afterAll(() => platform.close());

/**
 * The caller's headers win over those of the session. They are spread, so they must be a plain
 * object; a Headers instance would add nothing.
 */
const ask = (path: string, init?: RequestInit) =>
  fetch(chat + path, { ...init, headers: { ...headers, ...init?.headers } });
const post = async (path: string, body: object) => {
  const reply = await ask(path, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });
  // The body is parsed whatever the status, so refusals must be JSON as well.
  return { status: reply.status, body: await reply.json() };
};
const hash = (bytes: Uint8Array) => createHash('md5').update(bytes).digest('hex');

/** What a client finds in a grant, and how it reports the finished upload. */
type Grant = {
  filename: string;
  region: string;
  bucket: string;
  url: string;
  credential: Record<'accessKeyId' | 'accessKeySecret' | 'securityToken', string> & {
    callback: { callbackUrl: string; callbackBody: string };
  };
};
/**
 * Takes path and storage out of the text that the grant wants back, such as
 * "x:path=/2024-05/a.bin|1714560000000&x:storage=aws_s3&x:region=here". The path isn't encoded
 * there, so the pattern runs up to the last bar followed by digits. The location has to end with
 * the object's name, which is checked for S3.
 */
const report = ({ filename, region, bucket, url, credential }: Grant, size: number) => ({
  'x:region': region,
  'x:volume': `chn:${group}`,
  'x:path': /x:path=(.*\|\d+)/.exec(credential.callback.callbackBody)?.[1],
  'x:format': '.bin',
  'x:storage': /x:storage=(\w+)&/.exec(credential.callback.callbackBody)?.[1],
  bucket,
  size,
  mimeType: '',
  object: filename,
  location: `${url}/${bucket}/${filename}`,
});

test.each(['aws_s3', 'ali_oss'] as const)(
  'a file goes up in parts and down again as the %s library does it',
  async kind => {
    await platform.control.setStorage({ kind });
    // 6 MiB make two parts for S3, of 5 and 1 MiB, and six parts of 1 MiB for OSS. S3 uploads
    // allow no part size below 5 MiB.
    const bytes = randomBytes(6 * 2 ** 20);
    const { body: grant }: { body: Grant } = await post(`/rest/v1/channel/${group}/file/request`, {
      name: '数据 #1.bin',
    });
    const { accessKeyId, accessKeySecret, securityToken: token, callback } = grant.credential;
    if (kind === 'aws_s3') {
      const client = new S3Client({
        region: grant.region,
        endpoint: grant.url,
        forcePathStyle: true,
        credentials: { accessKeyId, secretAccessKey: accessKeySecret, sessionToken: token },
        requestChecksumCalculation: 'WHEN_REQUIRED',
      });
      const { bucket, filename } = grant;
      await new Upload({
        client,
        params: { Bucket: bucket, Key: filename, Body: bytes },
        partSize: 5 * 2 ** 20,
      }).done();
    } else {
      const options = { region: grant.region, endpoint: grant.url, bucket: grant.bucket, sldEnable: true };
      const client = new OSS({ ...options, accessKeyId, accessKeySecret, stsToken: token } as OSS.Options);
      await client.multipartUpload(grant.filename, bytes, { partSize: 2 ** 20, parallel: 2 });
    }
    const uploaded = new URL(callback.callbackUrl).pathname;
    // A wrong size is refused, but the upload stays known, so the right report can follow.
    expect((await post(uploaded, report(grant, 5))).status).toBe(400);
    const { path } = (await post(uploaded, report(grant, bytes.length))).body;

    const at = `path=${encodeURIComponent(path)}`;
    const address = await (await ask(`/rest/v1/channel/${group}/file/url?${at}`)).text();
    // Comparing digests keeps a failure readable, where the bytes would print megabytes. The
    // address is fetched without the session's headers, so it has to work by itself.
    expect(hash(new Uint8Array(await (await fetch(address)).arrayBuffer()))).toBe(hash(bytes));
    const part = await fetch(address, { headers: { range: 'bytes=10-19' } });
    expect([part.status, part.headers.get('content-range')]).toEqual([206, `bytes 10-19/${bytes.length}`]);
    // The range includes its last byte, 19, while subarray stops before 20: both are ten bytes.
    expect(Buffer.from(await part.arrayBuffer())).toEqual(bytes.subarray(10, 20));

    // Shared, it has a place of its own in the other conversation; an unfinished upload can be taken up again.
    const shared = await post(`/rest/v1/channel/${group}/regular-file/share?${at}&to=${group}`, {});
    expect(shared.body.path).not.toBe(path);
    const base = { id: grant.filename, path };
    // The id and path must both belong to a known upload of this conversation. The path of that
    // upload is kept, so the new name "x" doesn't change it.
    const again = await post(`/rest/v1/channel/${group}/file/request?strategy=multipart`, { name: 'x', base });
    expect(again.body.filename).toBe(grant.filename);
  },
);

test('the files of the history are what their names say, and as long', async () => {
  const kinds: Record<string, string> = {
    pdf: '%PDF',
    docx: 'PK',
    zip: 'PK',
    mp3: 'ID3',
    jpg: '\xff\xd8',
    png: '\x89PNG',
  };
  const messages = await platform.control.messages(group);
  let checked = 0;
  for (const { content } of messages) {
    const {
      name = '',
      size,
      media,
      raw,
    } = content as { name?: string; size?: number; media?: string; raw?: { media: string; size: number } };
    const path = media ?? raw?.media;
    // Skips messages without a file, and files said to have more than 100 MB, which would take too
    // long to fetch.
    if (!path || (size ?? 0) > 1e8) continue;
    const reply = await ask(
      `/api/v1/channel/${group}/file/request?path=${encodeURIComponent(path)}&inlineContent=true`,
    );
    // Samples with a path from 2019 stand for files that the server no longer has.
    if (path.startsWith('/2019')) expect(reply.status).toBe(404);
    else {
      const bytes = Buffer.from(await reply.arrayBuffer());
      // The name is on both sides only so that a failure tells which file it was.
      if (size ?? raw?.size) expect([name, bytes.length]).toEqual([name, size ?? raw?.size]);
      const begin = kinds[name.replace(/.*\./, '').toLowerCase()] ?? '';
      // Latin-1 turns each byte into one character, so signatures with bytes above 127 compare
      // exactly.
      expect(bytes.toString('latin1', 0, begin.length)).toBe(begin);
      checked++;
    }
  }
  // Without this the test would also pass if the history had no files at all.
  expect(checked).toBeGreaterThan(25);
});

test('transfers break, are refused and find no room on request', async () => {
  const { control } = platform;
  const { body: grant }: { body: Grant } = await post(`/rest/v1/channel/${group}/image/request`, { name: 'a.png' });
  const { accessKeyId, accessKeySecret, securityToken } = grant.credential;
  // Each call makes a new client with the same credentials. Without retries a fault shows up as an
  // error at once, instead of being hidden by a second attempt.
  const put = () =>
    new OSS({
      ...{ region: 'here', endpoint: grant.url, bucket: grant.bucket, sldEnable: true },
      ...{ accessKeyId, accessKeySecret, stsToken: securityToken, retryMax: 0 },
    } as OSS.Options).put(grant.filename, Buffer.alloc(300_000));
  await control.setStorage({ isFull: true });
  await expect(put()).rejects.toThrow('StorageFull');
  // The break comes at 100,000 of 300,000 bytes. It is expected to hit one transfer only: the next
  // upload must succeed although nothing resets the setting.
  await control.setStorage({ isFull: null, breakAfterBytes: 100_000 });
  await expect(put()).rejects.toThrow();
  await put();
  await control.setStorage({ bytesPerSecond: 1_000_000 });
  const began = performance.now();
  await put();
  // 300,000 bytes at 1,000,000 per second take about 300 ms; the bound leaves some room for
  // timers.
  expect(performance.now() - began).toBeGreaterThan(250);
  await control.setStorage({ bytesPerSecond: null });
  // Has to come after the other uploads, as they all use these credentials.
  await control.expireCredentials();
  await expect(put()).rejects.toThrow('SecurityTokenExpired');
  // 300 characters are more than the 255 that a file name may have.
  const long = await post(`/rest/v1/channel/${group}/image/request`, { name: 'a'.repeat(300) });
  expect(long).toMatchObject({ status: 400, body: { errorCode: 40003 } });
});

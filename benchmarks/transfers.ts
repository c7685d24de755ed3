import { randomBytes } from 'node:crypto';
import { createReadStream, createWriteStream, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { pipeline } from 'node:stream/promises';
import { GetObjectCommand, S3Client } from '@aws-sdk/client-s3';
import { Upload } from '@aws-sdk/lib-storage';
import OSS from 'ali-oss';
import type { Access } from '../backend/link/access';
import { grantUpload } from '../backend/link/transfers/servers';
import type { Grant } from '../backend/link/transfers/signatures';
import { fetchFile, sendFile } from '../backend/link/transfers/work';
import { type TransferTask, transferApps } from '../shared/records';
import { type Measure, ratioOf } from '../testing/measure';
import { startPlatformScript } from '../testing/script';
import { signIn } from '../testing/signIn';

const BYTES = 200 * 2 ** 20;
/** The fastest round counts, since other programs can only slow them down. */
const ROUNDS = 3;

/** The storages' official libraries, for comparison. */
const libraries = {
  aws_s3({ region, url, bucket, key, ...credential }: Grant) {
    const client = new S3Client({
      ...{ region, endpoint: url, forcePathStyle: true, requestChecksumCalculation: 'WHEN_REQUIRED' },
      credentials: {
        accessKeyId: credential.accessKeyId,
        secretAccessKey: credential.accessKeySecret,
        sessionToken: credential.securityToken,
      },
    });
    const object = { Bucket: bucket, Key: key };
    return {
      send: (file: string) => new Upload({ client, params: { ...object, Body: createReadStream(file) } }).done(),
      fetch: async (file: string) => {
        const { Body } = await client.send(new GetObjectCommand(object));
        await pipeline(Body as NodeJS.ReadableStream, createWriteStream(file));
      },
    };
  },
  ali_oss({ region, url, bucket, key, accessKeyId, accessKeySecret, securityToken }: Grant) {
    const options = { region, endpoint: url, bucket, accessKeyId, accessKeySecret, stsToken: securityToken };
    const client = new OSS({ ...options, sldEnable: true } as OSS.Options);
    return {
      send: (file: string) => client.multipartUpload(key, file, {}),
      fetch: async (file: string) => pipeline((await client.getStream(key)).stream, createWriteStream(file)),
    };
  },
};

const newTimes = () => ({ ms: [] as number[], late: [] as number[] });

/** Notes how long something takes, and how much it delays the event loop. */
async function measure({ ms, late }: ReturnType<typeof newTimes>, work: () => Promise<unknown>) {
  const delay = monitorEventLoopDelay({ resolution: 1 });
  delay.enable();
  const start = performance.now();
  await work();
  ms.push(performance.now() - start);
  delay.disable();
  late.push(delay.max / 1e6);
}

/** Our transfers include the grant and the report to the chat server, the libraries' don't. */
async function moveLargeFiles(delayMs: number) {
  const { facts, control, stop } = await startPlatformScript(10);
  await control.setLine({ delayMs });
  const { access_token: token, currentEnterprise, route } = await signIn(facts);
  const session = { token, currentEnterprise, chatUrl: route.chat?.base_url };
  const access = { session, renewToken() {} } as Access;
  const [{ id: volume }] = await control.conversations(facts.accounts[0].id);
  const folder = mkdtempSync(join(tmpdir(), 'transfers-'));
  const sent = join(folder, 'sent');
  writeFileSync(sent, randomBytes(BYTES));

  const makeWork = (type: TransferTask['type'], path?: string) => ({
    ...{ access, begun: {}, signal: new AbortController().signal, onGrant() {}, onBegun() {}, onProgress() {} },
    task: {
      ...{ id: '1', type, app: transferApps.chat, state: 'waiting' as const, creationDate: 0, progress: 0, speed: 0 },
      file: { name: 'got', size: BYTES, type: '', path: sent },
      metadata: { volume, fileType: 'file' as const, path, dir: folder, dstFileName: 'got' },
    },
  });

  const results = [];
  for (const kind of ['aws_s3', 'ali_oss'] as const) {
    await control.setStorage({ kind });
    const [up, bareUp, down, bareDown] = Array.from({ length: 4 }, newTimes);
    for (let round = 0; round < ROUNDS; round++) {
      const library = libraries[kind](await grantUpload(access, makeWork('upload').task));
      let media: string | undefined;
      await measure(up, async () => (media = (await sendFile(makeWork('upload'))).uploadInfo?.path));
      await measure(bareUp, () => library.send(sent));
      // Memory is slower when it is used for the first time, so each side gets several rounds.
      for (let copy = 0; copy < ROUNDS; copy++) {
        await measure(down, () => fetchFile(makeWork('download', media)));
        await measure(bareDown, () => library.fetch(join(folder, 'bare')));
        for (const name of ['got', 'bare']) rmSync(join(folder, name));
      }
    }
    const latest = Math.max(Math.min(...up.late), Math.min(...down.late));
    results.push({ kind, up: ratioOf(up.ms, bareUp.ms), down: ratioOf(down.ms, bareDown.ms), latest });
  }
  rmSync(folder, { recursive: true, maxRetries: 5 });
  stop();
  return results;
}

export const largeFiles = async (): Promise<Measure[]> =>
  (await moveLargeFiles(0)).flatMap(({ kind, up, down, latest }) => [
    { name: `200 MB up, against the ${kind} library`, ...up, bound: 1.1 },
    { name: `200 MB down, against the ${kind} library`, ...down, bound: 1.2 },
    { name: `latest turn of the loop with ${kind}, in ms`, value: latest, bound: 50 },
  ]);

export const largeFilesFarAway = async (): Promise<Measure[]> =>
  (await moveLargeFiles(50)).flatMap(({ kind, up, down }) => [
    { name: `200 MB up to ${kind} 50 ms away, against its library`, ...up, bound: 1.1 },
    { name: `200 MB down from ${kind} 50 ms away, against its library`, ...down, bound: 1.5 },
  ]);

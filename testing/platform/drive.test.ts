/*
 * Exercises the drive over HTTP, from the making of a volume to uploads, group privileges and
 * quotas. One platform is started for all tests, with its first two accounts signed in; each
 * account's `ask` function carries that person's token. Volumes, groups and files stay as a test
 * leaves them, so a new test has to allow for what earlier ones made, moved or filled.
 */
import OSS from 'ali-oss';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn } from '../signIn';
import { type Platform, startPlatform } from '.';

let platform: Platform;
let people: { ask: Awaited<ReturnType<typeof enter>>; login: string; id: string }[];
beforeAll(async () => {
  platform = await startPlatform();
  people = await Promise.all(
    platform.accounts.slice(0, 2).map(async ({ login, id }, account) => ({ login, id, ask: await enter(account) })),
  );
});
afterAll(() => platform.close());

/** Sends an account's requests to the drive. Answers the JSON, or the status of a refusal or an empty answer. */
async function enter(account: number) {
  const { route, access_token, currentEnterprise } = await signIn(platform, { account });
  return async (request: string, body?: unknown) => {
    // Only the first two parts count, so a path with a raw space would be cut short. `at` encodes
    // spaces.
    const [method, path] = request.split(' ');
    const reply = await fetch(route.cloudDrive?.base_url + path, {
      method,
      headers: {
        authorization: access_token,
        'X-Bexa-Current-Enterprise': String(currentEnterprise),
        'content-type': 'application/json',
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    // A refusal doesn't throw but comes back as a number, as does 204. Calls whose result isn't
    // compared can therefore fail unnoticed until a later expectation.
    return reply.status === 200 ? reply.json() : reply.status;
  };
}
/**
 * Encoding matters for names such as "b+c": a bare plus in a query is commonly read as a space.
 */
const at = (path: string) => `?path=${encodeURIComponent(path)}`;
/**
 * An empty folder is answered without `children`, which counts as no names here.
 */
const namesIn = (folder: { children?: { name: string }[] }) => (folder.children ?? []).map(({ name }) => name);

test('folders and files are made, renamed, copied, moved and deleted', async () => {
  const { ask } = people[0];
  const { id } = await ask('POST /volume/', { name: '试验' });
  // The target of the later move has to be another volume than the new one, which is expected to
  // end up empty.
  const [, other] = await ask('GET /volume');
  await ask(`POST /volume/${id}/directory${at('/a')}`);
  expect(await ask(`POST /volume/${id}/directory${at('/a')}`)).toMatchObject({ name: 'a(2)', type: 'directory' });
  await ask(`POST /volume/${id}/directory${at('/a/inner')}`);
  // `%2B` is a plus, so "a(2)" becomes "b+c".
  await ask(`PUT /volume/${id}/file/name${at('/a(2)')}&name=b%2Bc`);
  // `to` names the receiving folder, not the new path: the copy is "/b+c/a". It is made before
  // "inner" leaves "/a", and so keeps an "inner" of its own.
  await ask(`POST /volume/${id}/file/duplication`, [{ from: '/a', to: '/b+c' }]);
  await ask(`PUT /volume/${id}/file/path`, [{ from: '/a/inner', to: '/' }]);
  expect(namesIn(await ask(`GET /volume/${id}/file${at('/')}`))).toEqual(['a', 'b+c', 'inner']);
  expect(namesIn(await ask(`GET /volume/${id}/file${at('/b+c/a')}`))).toEqual(['inner']);
  // The target lies within the moved folder: going up from "/b+c/a" leads to "/b+c" itself.
  expect(await ask(`PUT /volume/${id}/file/path`, [{ from: '/b+c', to: '/b+c/a' }])).toBe(400);
  // This call names its fields `source` and `destination`, where the two above have `from` and
  // `to`.
  const requests = [{ source: '/b+c', destination: '/' }];
  expect(await ask(`POST /volume/${id}/file/operation`, { targetVolume: other.id, operation: 'move', requests })).toBe(
    204,
  );
  expect(namesIn(await ask(`GET /volume/${other.id}/file${at('/b+c')}`))).toEqual(['a']);
  await ask(`DELETE /volume/${id}/file`, [{ path: '/a' }, { path: '/inner' }]);
  expect(await ask(`GET /volume/${id}/file${at('/')}`)).not.toHaveProperty('children');
});

// The upload takes three steps: ask for a grant, put the bytes into storage, then report them to
// the callback address. `put` is given no callback, so the test sends the report itself, and the
// answer to it is the new entry.
test('an upload becomes a file of the folder, and can be shared into a conversation', async () => {
  const [{ ask, login }] = people;
  const { 部门资料: id } = await platform.control.volumes(login);
  const grant = await ask(`POST /volume/${id}/file/request`, { name: 'x.txt', path: '/资料/x.txt' });
  const { accessKeyId, accessKeySecret, securityToken, callback } = grant.credential;
  // `sldEnable` keeps the bucket in the path instead of the host name, as in `location` below.
  const client = new OSS({
    ...{ region: grant.region, endpoint: grant.url, bucket: grant.bucket, sldEnable: true },
    ...{ accessKeyId, accessKeySecret, stsToken: securityToken },
  } as OSS.Options);
  await client.put(grant.filename, Buffer.from('hello'));
  // The path in the callback body ends in a bar and digits, and goes back in the report with them.
  const [, path, storage] = /x:path=(.*\|\d+)&x:storage=(\w+)&/.exec(callback.callbackBody) ?? [];
  const report = { 'x:region': grant.region, 'x:volume': id, 'x:path': path, 'x:format': '.txt', 'x:storage': storage };
  const location = `${grant.url}/${grant.bucket}/${grant.filename}`;
  // The size is that of "hello", 5 bytes.
  const details = { bucket: grant.bucket, size: 5, mimeType: 'text/plain', object: grant.filename, location };
  const entry = await ask(`POST ${new URL(callback.callbackUrl).pathname}`, { ...report, ...details });
  expect(entry).toMatchObject({ name: 'x.txt', type: 'regular', format: 'text/plain', size: 5, volume: id });

  const [{ id: group }] = (await platform.control.conversations(login)).filter(({ type }) => type === 'GROUP');
  const shared = await ask(`POST /volume/${id}/file/share/channel/${group}${at('/资料/x.txt')}`);
  expect(shared.path).toMatch(/\/x\.txt$/);
  const again = await ask(`GET /volume/${id}/file/request${at('/资料/x.txt')}&strategy=ali-oss-sts`);
  expect(again).toMatchObject({ filename: grant.filename });
  expect(again.credential).not.toHaveProperty('callback');
});

test('everybody does what their groups allow', async () => {
  const [{ ask: hero, login, id: heroId }, { ask: owner, login: ownerLogin }] = people;
  const disks = await platform.control.volumes(login);
  const add = (disk: string) => hero(`POST /volume/${disks[disk]}/directory${at('/neu')}`);
  // Each answer is compared together with its disk's name, so that a failure shows which disk it
  // was.
  for (const [disk, answer] of [
    ['公司制度', 403],
    ['外部资料', 403],
    ['设计素材', expect.objectContaining({ name: 'neu' })],
  ] as const)
    expect([disk, await add(disk)]).toEqual([disk, answer]);
  expect(await hero(`GET /volume/${disks.公司制度}/file${at('/只进不出')}`)).toBe(403);
  expect(await hero(`DELETE /volume/${disks.公司制度}`)).toBe(403);

  // Relies on the order in which `makeVolume` creates groups: the second has privilege 6, reading
  // and writing.
  const [, edit] = await owner(`GET /group?volume=${disks.公司制度}`);
  expect(await hero(`POST /group/${edit.id}/member`, { members: [heroId] })).toBe(403);
  expect(await owner(`POST /group/${edit.id}/member`, { members: [heroId] })).toBe(204);
  // The same call was refused with 403 above; only the group membership has changed.
  expect(await add('公司制度')).toMatchObject({ name: 'neu' });

  // Renames the folder that the line before has made.
  await platform.control.changeDrive(ownerLogin, disks.公司制度, { rename: { '/neu': 'new' }, add: '/x.pdf' });
  expect(namesIn(await hero(`GET /volume/${disks.公司制度}/file${at('/')}`))).toEqual(
    expect.arrayContaining(['new', 'x.pdf']),
  );
  // One byte in total leaves no room. The answer is 400 and not 403 because the right to write is
  // checked first, and hero has it by now. The volume stays full for tests added below.
  await platform.control.changeDrive(ownerLogin, disks.公司制度, { total: 1 });
  expect(await hero(`POST /volume/${disks.公司制度}/file/request`, { name: 'y', path: '/y' })).toBe(400);
});

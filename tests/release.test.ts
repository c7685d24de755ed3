/*
 * A release is built with the release tool, unpacked into a temporary folder as an installation,
 * and run from there. Further versions are made from a copy of the feed, with edited scripts and a
 * renamed version folder, and the practice platform publishes them. One test checks the release
 * itself; the other lets the program update to a working version and then to one that throws at
 * once. Its second half needs the version that its first half installed.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import { generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { PageDesktop } from '../desktop/page';
import { type Platform, startPlatform } from '../testing/platform';
import { startProgram, waitFor } from '../testing/program';

declare const tessaly: PageDesktop;
declare const localStorage: Record<string, string>;

/**
 * The space in the name makes commands fail that forget to quote a path.
 */
const folder = mkdtempSync(join(tmpdir(), 'tessaly release-'));
const [feed, root, newer] = ['feed', 'tessaly', 'newer'].map(name => join(folder, name));
const name = `linux_${process.arch}`;
const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
const versions = join(root, 'versions');
let platform: Platform;
let release: string[];
let program: Awaited<ReturnType<typeof startProgram>>;

beforeAll(async () => {
  const key = join(folder, 'key.pem');
  writeFileSync(key, generateKeyPairSync('ed25519').privateKey.export({ type: 'pkcs8', format: 'pem' }));
  // Kept for the first test, which repeats the very same command and expects a refusal.
  release = ['tools/release/release.mjs', feed, 'first', key];
  // This umask denies new files to everybody but their owner, so readable files prove that the
  // tool sets the rights itself. After `-c`, the shell takes the next argument as `$0`, here Node,
  // and the rest as `$@`.
  const careful = 'umask 077; exec "$0" "$@"';
  execFileSync('sh', ['-c', careful, process.execPath, ...release], { stdio: 'inherit' });
  execFileSync('tar', ['-xJf', join(feed, name, `tessaly-${version}-full.tar.xz`), '-C', folder]);
  platform = await startPlatform({ people: 10 });
  program = await startProgram({
    script: join(versions, version, 'main.js'),
    settings: platform.settings,
    env: { TESSALY_LAUNCHER: join(root, 'tessaly'), TESSALY_TRIAL_SECONDS: '20' },
  });
}, 300_000);
afterAll(async () => {
  await program.stop();
  await platform.close();
});

test('everybody may read a release, and no other one gets its number', () => {
  // Finds folders that others can't read and enter, and files that others can't read. No output
  // means that there are none.
  const closed = ['(', '-type', 'd', '!', '-perm', '-o+rx', ')', '-o', '(', '-type', 'f', '!', '-perm', '-o+r', ')'];
  expect(String(execFileSync('find', [feed, root, ...closed]))).toBe('');
  // Failure is expected here, and `execFileSync` would throw on it instead of returning the
  // status.
  const again = spawnSync(process.execPath, release, { encoding: 'utf8' });
  expect([again.status, again.stderr]).toEqual([1, expect.stringContaining(`has a release ${version}`)]);
});

/** Publishes the same program with another version number. */
async function publish(next: string, edit: string) {
  // Each publication starts from the first feed again, so 9.1.0 is built from the original scripts
  // and not from those of 9.0.0.
  rmSync(newer, { recursive: true, force: true });
  execFileSync('cp', ['-r', feed, newer]);
  const [description, archive] = ['lastest.json', `tessaly-${version}-program.tar.xz`].map(file =>
    join(newer, name, file),
  );
  execFileSync('tar', ['-xJf', archive, '-C', newer]);
  const inside = join('tessaly', 'versions', next);
  renameSync(join(newer, 'tessaly', 'versions', version), join(newer, inside));
  // The folder arrives as `$0` and the edit as `$1`, which spares quoting them inside the command.
  // Installed modules stay untouched.
  execFileSync('sh', [
    '-c',
    `find "$0" -name '*.js' ! -path '*/node_modules/*' -exec sed -i "$1" {} +`,
    join(newer, inside),
    edit,
  ]);
  execFileSync('tar', ['-cJf', archive, '-C', newer, inside]);
  const { signed } = JSON.parse(readFileSync(description, 'utf8'));
  // The archive was packed anew, so its description needs a new size and hash. `sha256sum` prints
  // 64 hexadecimal digits before the file's name, hence the cut.
  const size = readFileSync(archive).length;
  const sha256 = String(execFileSync('sha256sum', [archive])).slice(0, 64);
  const archives = [{ ...signed.archives[0], size, sha256 }];
  writeFileSync(description, JSON.stringify({ signed: { ...signed, version: next, archives } }));
  await platform.control.publishRelease(newer);
}

/** Lets the program install the published version, and answers which one is installed then. */
async function update() {
  const page = await program.page('main');
  // The listener is set before anything is asked for, so that no state is missed. An error ends
  // the wait at once with its message.
  await page.evaluate(async () => {
    const isReady = new Promise<void>((resolve, reject) =>
      tessaly.on('updateState', ({ state, message }) => {
        if (state === 'UPDATE_DOWNLOADED') resolve();
        if (state === 'UPDATE_ERROR') reject(new Error(message));
      }),
    );
    tessaly.tell('updateState');
    tessaly.tell('startDownload');
    await isReady;
    // Stored just before the program quits, so finding it in the next version's page shows that
    // the browser's data outlived the change.
    localStorage.kept = 'yes';
    tessaly.tell('quitAndInstall');
  });
  // Without this wait the search for the main window could still find the old page.
  await waitFor('the old window to go', () => page.isClosed());
  const next = await program.page('main');
  return next.evaluate(() => [tessaly.facts.version, localStorage.kept]);
}

test('an installed program becomes the next version, keeps what the user has, and comes back from a broken one', async () => {
  // Replaces the version where it stands in double quotes, so that the program reports 9.0.0 as
  // its own.
  await publish('9.0.0', `s/"${version}"/"9.0.0"/g`);
  expect(await update()).toEqual(['9.0.0', 'yes']);
  // The next update should start from a version whose trial is over. The setting at the start of
  // the program fixes the trial at 20 seconds.
  await waitFor('the end of the trial', () => !existsSync(join(root, 'current', 'untried')));
  const entry = readFileSync(join(program.env.XDG_DATA_HOME, 'applications', 'tessaly.desktop'), 'utf8');
  expect(entry).toContain(`Icon=${join(root, 'current')}`); // the old version's folder goes with a later update

  // `1i` inserts the line at the top of each edited script, so this version can't start. The
  // answer is therefore 9.0.0 again, with the stored value intact.
  await publish('9.1.0', '1i throw new Error();');
  expect(await update()).toEqual(['9.0.0', 'yes']);
  expect(existsSync(join(versions, '9.1.0', 'failed'))).toBe(true);
}, 120_000);

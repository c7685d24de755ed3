// Makes a release for machines like this one: node tools/release/release.mjs FEED_FOLDER NOTES KEY.pem [OLDER_KEY.pem]
// The key is made once: openssl genpkey -algorithm ed25519 -out KEY.pem. TESSALY_CONFIG names the deployment's settings.
// FEED_FOLDER is what any web server offers at the address that the version check names.
import { execFileSync } from 'node:child_process';
import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto';
import {
  chmodSync,
  cpSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import { forReleases, setUp } from '../setup.mjs';

/** It isn't bundled, since it contains a program for each kind of machine. */
const DATABASE = 'better-sqlite3-multiple-ciphers';

const [feed, releaseNotes, ...keyFiles] = process.argv.slice(2);
if (!keyFiles.length) throw new Error('usage: release.mjs FEED_FOLDER NOTES KEY.pem [OLDER_KEY.pem]');
const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
if (!/^\d+\.\d+\.\d+$/.test(version)) throw new Error(`${version} is not a version of three numbers`);
const keys = keyFiles.map(file => createPrivateKey(readFileSync(file)));
const platform = `linux_${process.arch}`;
const description = join(feed, platform, 'lastest.json'); // the channel's name is spelt so
if (existsSync(description) && JSON.parse(readFileSync(description, 'utf8')).signed.version === version)
  throw new Error(`${feed} has a release ${version}: give this one its own number in package.json`);
const stage = 'dist/release';
const folder = join(stage, 'tessaly', 'versions', version);

await setUp(forReleases);
const { build, runnerImport } = await import('vite');
const { parseDocument } = await import('yaml');
process.umask(0o022); // the files must be readable for everybody, whoever builds them

async function buildProgram() {
  await build({
    configFile: 'vite.config.ts',
    logLevel: 'warn',
    build: { outDir: join('..', folder, 'build'), license: true },
  });
  await build({
    configFile: 'vite.backend.config.ts',
    logLevel: 'warn',
    ssr: { noExternal: true, external: [DATABASE] },
    build: { outDir: folder, sourcemap: false, license: true },
  });
  rmSync(join(folder, 'platform.js'), { force: true }); // the practice platform
  const database = join('node_modules', DATABASE);
  for (const part of ['package.json', 'LICENSE', 'lib', `prebuilds/linux-${process.arch}.node`])
    cpSync(join(database, part), join(folder, database, part), { recursive: true });
  writeFileSync(join(folder, 'package.json'), JSON.stringify({ type: 'module', version }));
}

async function addConfiguration() {
  cpSync('config', folder, { recursive: true });
  const settings = parseDocument(readFileSync(process.env.TESSALY_CONFIG ?? 'config/config.yml', 'utf8'));
  // Later releases are checked with this key.
  settings.setIn(['update', 'key'], createPublicKey(keys[0]).export({ type: 'spki', format: 'pem' }));
  writeFileSync(join(folder, 'config.yml'), String(settings));
  const { module } = await runnerImport('backend/shell/configFiles.ts');
  for (const fault of module.faultsOf(module.readDeployment(folder))) console.warn(`The configuration: ${fault}`);
}

function addNode() {
  const node = join(folder, 'node');
  cpSync(process.execPath, node, { dereference: true });
  chmodSync(node, 0o755);
  execFileSync('strip', [node]);
  cpSync(join(dirname(process.execPath), '..', 'LICENSE'), join(folder, 'node-LICENSE'));
  return node;
}

const hashOf = file => createHash('sha256').update(readFileSync(file)).digest('hex');

/**
 * A "full" archive is for new installations and for updates that change Node. A "program" archive leaves out Node,
 * which the installed version has.
 */
function pack(kind, fields, ...options) {
  const file = `tessaly-${version}-${kind}.tar.xz`;
  const path = join(feed, platform, file);
  const compress = '--use-compress-program=xz -T0 --x86 --lzma2=preset=6';
  // Copied files have the permissions of the checkout, so they are set here.
  const rights = ['--owner=0', '--group=0', '--mode=a+rX,u+w,go-w', '--sort=name'];
  execFileSync('tar', ['-cf', path, compress, ...rights, ...options, '-C', stage, 'tessaly']);
  return { file, size: readFileSync(path).length, sha256: hashOf(path), ...fields };
}

rmSync(stage, { recursive: true, force: true });
await buildProgram();
await addConfiguration();
const node = addNode();
cpSync('tools/release/tessaly', join(stage, 'tessaly', 'tessaly'));
symlinkSync(join('versions', version), join(stage, 'tessaly', 'current'));

mkdirSync(join(feed, platform), { recursive: true });
const archives = [pack('program', { node: hashOf(node) }, `--exclude=versions/${version}/node`), pack('full', {})];
const signed = { version, platform, releaseNotes, archives };
const signatures = keys.map(key => sign(null, Buffer.from(JSON.stringify(signed)), key).toString('base64'));
// Written last and in one step: whoever reads it finds the archives.
writeFileSync(`${description}.new`, JSON.stringify({ signed, signatures }, null, 2));
renameSync(`${description}.new`, description);

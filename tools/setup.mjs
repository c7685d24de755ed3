// Installs what the project needs: its packages and, if it may, those of the operating system.
import { execFileSync, spawn } from 'node:child_process';
import { existsSync, lstatSync, realpathSync, statSync } from 'node:fs';
import { delimiter, join, resolve } from 'node:path';

const run = (command, args, options) => execFileSync(command, args, { stdio: 'inherit', ...options });

export const onPath = name =>
  (process.env.PATH ?? '')
    .split(':')
    .map(folder => join(folder, name))
    .find(file => existsSync(file));

function installPackages() {
  const modules = lstatSync('node_modules', { throwIfNoEntry: false });
  if (modules?.isSymbolicLink()) return; // it belongs to another checkout, which installs it
  const installed = statSync('node_modules/.package-lock.json', { throwIfNoEntry: false });
  if (installed && installed.mtimeMs >= statSync('package-lock.json').mtimeMs) return;
  run('npm', ['ci', '--loglevel=error']); // it would warn of packages that run in the program's own Node
}

/** Without them the windows are full of empty boxes. */
const fonts = { Chinese: ['fontconfig', 'fonts-wqy-microhei'] };
function hasChineseFont() {
  try {
    return execFileSync('fc-list', [':lang=zh'], { encoding: 'utf8' }) !== '';
  } catch {
    return false;
  }
}

/** `programs` has the Debian packages for each program that is needed. */
function installPrograms(programs) {
  const isThere = name => (name in fonts ? hasChineseFont() : onPath(name));
  const packagesOf = wanted => Object.keys(wanted).flatMap(name => (isThere(name) ? [] : wanted[name]));
  const needed = packagesOf(process.env.TESSALY_CHROMIUM ? { ...programs, chromium: [] } : programs);
  const packages = [...new Set([...needed, ...packagesOf(forComfort)])];
  if (!packages.length) return;
  const isAllowed = process.getuid?.() === 0 && onPath('apt-get');
  if (!isAllowed) {
    const isNeeded = needed.length > 0;
    const trouble = isNeeded ? 'Something is missing.' : 'The program runs, but something is missing.';
    console.error(`${trouble} Type: sudo apt-get install ${packages.join(' ')}`);
    if (isNeeded) process.exit(1);
    return;
  }
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  run('apt-get', ['update', '-qq'], { env });
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...packages], { env });
}

/** The browser's sandbox needs a second program on systems that don't let users create namespaces. */
export const forProgram = { chromium: ['chromium', 'chromium-sandbox'] };
/** The program also runs without these. They open links and files, and show dialogs for choosing folders. */
const forComfort = { ...fonts, 'xdg-open': 'xdg-utils', zenity: 'zenity' };
export const forReleases = { xz: 'xz-utils', strip: 'binutils' };
export const forTests = {
  ...forProgram,
  ...forReleases,
  ...fonts,
  Xvfb: 'xvfb',
  openbox: 'openbox',
  xfwm4: 'xfwm4',
  xdotool: 'xdotool',
  xrandr: 'x11-xserver-utils',
  'dbus-daemon': 'dbus',
  ping: 'iputils-ping',
  openssl: 'openssl',
  bindfs: 'bindfs',
};

/**
 * All scripts run in the Node that is one of the packages, whichever Node has started this one. Programs in
 * node_modules/.bin look for it in PATH.
 */
async function goOnInOwnNode() {
  const node = realpathSync('node_modules/.bin/node');
  process.env.PATH = [resolve('node_modules/.bin'), process.env.PATH].join(delimiter);
  if (process.execPath === node) return;
  const child = spawn(node, process.argv.slice(1), { stdio: 'inherit' });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => child.kill(signal));
  child.on('exit', code => process.exit(code ?? 1));
  await new Promise(() => {});
}

export async function setUp(programs) {
  if (Number.parseInt(process.versions.node, 10) < 20) {
    console.error(`Tessaly needs Node 20; this is ${process.version}.`);
    process.exit(1);
  }
  installPackages();
  await goOnInOwnNode();
  installPrograms(programs);
}

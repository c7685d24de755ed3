// Checks which folders may import from which: a folder only uses those below it, and a room is entered only through its
// index.ts. What only tests use is in testing/, or in files that end in .fixture.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** From the lowest to the highest. Folders in the same list may not use each other. */
const ground = ['shared', 'desktop/page', 'desktop'];
const towers = [
  [
    ...ground,
    ...['backend/log', 'backend/proxies', 'backend/wayOut', 'backend/http', 'backend/files', 'backend/texts'],
    ['backend/shell', 'backend/store'],
    ...['backend/link', 'backend/session', 'backend'],
  ],
  [
    ...ground.slice(0, 2),
    ...['ui/texts', 'ui/theme', 'ui/emoji', 'ui/services', 'ui/icons', 'ui/widgets', 'ui/store'],
    ...[
      'ui/messages/cards',
      'ui/composer/editor',
      'ui/composer/capture',
      'ui/search',
      'ui/contacts',
      'ui/drive',
      'ui/composer',
    ],
    ...['ui/conversations', 'ui/messages', 'ui/history', 'ui/apps', 'ui/settings', 'ui/signin', 'ui/frame', 'ui'],
  ],
];
/** Folders that others may only use through their index.ts: all above the store. */
const rooms = towers[1].slice(towers[1].indexOf('ui/store') + 1, towers[1].indexOf('ui/frame'));

/**
 * Files that no other file imports: the beginnings of programs, files for the compiler only, and two components that no
 * window shows.
 */
const begins = /(^|\/)main\.tsx?$|\.(check|d)\.ts$|^ui\/(widgets\/Layout|signin\/legacy\/LegacyLoginContainer)\.tsx$/;

const heightIn = (tower, path) =>
  tower
    .flatMap((layer, height) => [layer].flat().map(folder => ({ folder, height })))
    .filter(({ folder }) => path === folder || path.startsWith(`${folder}/`))
    .sort((a, b) => b.folder.length - a.folder.length)[0];

function faultOf(file, target) {
  const path = join(dirname(file), target);
  if (/\.fixture(\.|$)/.test(path)) return `${file}: ${path} is for tests alone`;
  if (!/^(shared|desktop|backend|ui|testing)\//.test(path)) return;
  const tower = towers.find(one => heightIn(one, file));
  const from = heightIn(tower, file);
  const to = heightIn(tower, path);
  if (from.folder === to?.folder) return;
  if (!to || to.height >= from.height) return `${file}: ${from.folder} may not use ${to?.folder ?? path}`;
  if (rooms.includes(to.folder) && path !== to.folder) return `${file}: ${to.folder} is entered through its index.ts`;
}

const files = ['shared', 'desktop', 'backend', 'ui']
  .flatMap(folder => readdirSync(folder, { recursive: true }).map(name => join(folder, name)))
  .filter(name => /\.tsx?$/.test(name) && !/\.(test|fixture)\.|gallery/.test(name));
const imports = files.flatMap(file => {
  const found = readFileSync(file, 'utf8').matchAll(/(?:from|import)\s*\(?\s*'(\.[^']*)'/g);
  return [...found].map(([, target]) => ({ file, target }));
});
const used = new Set(imports.map(({ file, target }) => join(dirname(file), target)));
const faults = [
  ...imports.flatMap(({ file, target }) => faultOf(file, target) ?? []),
  ...files
    .filter(file => !begins.test(file) && !used.has(file.replace(/(\/index)?\.tsx?$/, '')))
    .map(file => `${file}: the program doesn't use it; what only tests need is a .fixture or stands in testing/`),
];
if (faults.length) console.error(faults.join('\n'));
process.exitCode = faults.length ? 1 : 0;

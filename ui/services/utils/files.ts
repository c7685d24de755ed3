import { desktop } from '../../../desktop/page';
import { type Message, shownName } from '../../../shared/records';
import { compareNames } from './text';

export const joinPath = (...parts: (string | number | undefined)[]) =>
  parts.join(desktop.facts.platform === 'win32' ? '\\' : '/');

/** Where a page finds a file of this machine; for a picture that was pasted its path is an address already. */
export const fileAddress = (path: string) => (path.startsWith('data:') ? path : `file:///${path}`);

/** The folder of a path, and the name in it. */
export function splitPath(path: string) {
  const [, dir = '', name = ''] = /^(.*)[\\/]([^\\/]*)$/.exec(path) ?? [];
  return { dir, name };
}

/** What follows the last point, in lower case; the whole name where there is none. */
const extensionOf = (fileName: string) => fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();

/** A value for each extension, written as groups: "doc docx". */
const byExtension = <Value extends string>(groups: Record<string, Value>) =>
  new Map(
    Object.entries(groups).flatMap(([extensions, value]) => extensions.split(' ').map(one => [one, value] as const)),
  );

const KIND_LABELS = byExtension({
  'txt log': 'Plain Text',
  'jpg gif png jpeg bmp': 'Photos',
  pdf: 'PDF',
  'doc docx': 'Microsoft Word',
  'xls xlsx': 'Microsoft Excel',
  'ppt pptx': 'Microsoft PPT',
  'zip rar': 'Archived',
});
/** The `category` of file and video messages. */
export const fileKindLabel = (fileName: string) => KIND_LABELS.get(extensionOf(fileName)) ?? 'Unknown';

const AUDIO = ['mp3', 'wav', 'flac', 'aac', 'ogg', 'aiff', 'wma', 'dsf', 'dff'];
export const isAudioFile = (fileName: unknown) => typeof fileName === 'string' && AUDIO.includes(extensionOf(fileName));

const PICTURE = /\.(jpg|jpeg|png|gif|bmp|tiff|webp)$/i;
export const isImageFile = (fileName: unknown) => typeof fileName === 'string' && PICTURE.test(fileName);

const ICON_TYPES = byExtension({
  'doc docx': 'Word',
  'xls xlsx': 'Excel',
  'ppt pptx': 'ppt',
  pdf: 'PDF',
  audios: 'Audios',
  videos: 'Videos',
  rar: 'RAR',
  zip: 'ZIP',
});

const CATEGORIES = new Map([
  ...ICON_TYPES,
  ...byExtension({
    txt: 'txt',
    html: 'html',
    js: 'js',
    'mp4 avi mpg mpeg mov wmv flv mkv rm rmvb webm 3gp 3g2 ogg': 'Videos',
  }),
]);
/** What a message's `category` may contain, and the picture for it; the first one that it contains counts. */
const NAMED_CATEGORIES = { Word: 'Word', Excel: 'Excel', Powerpoint: 'ppt', PPT: 'ppt' } as const;

export type FileCategory = 'Photos' | 'unknown' | NonNullable<ReturnType<typeof CATEGORIES.get>>;

/** Which picture a file gets, in every list and card; `category` is what its message says of it. */
export function getFileCategory(fileName = '', category = ''): FileCategory {
  if (isImageFile(fileName) || category.includes('Photos')) return 'Photos';
  if (isAudioFile(fileName)) return 'Audios';
  const named = Object.entries(NAMED_CATEGORIES).find(([part]) => category.includes(part));
  if (named) return named[1];
  const byName = CATEGORIES.get(extensionOf(fileName)) ?? 'unknown';
  return category === 'Archived' && !['ZIP', 'RAR'].includes(byName) ? 'unknown' : byName;
}

/** The first match wins. */
const MEDIA_TYPES: [part: RegExp, type: string][] = [
  [/png|jpg|image/, 'pic'],
  [/zip|rar/, 'zip'],
  [/text\/css|java|html/, 'code'],
  [/text\/plain/, 'txt'],
  [/word/, 'word'],
  [/spreadsheetml|application\/vnd\.ms-excel/, 'excel'],
  [/presentation|application\/vnd\.ms-powerpoint/, 'ppt'],
  [/pdf/, 'pdf'],
  [/video|mp4/, 'video'],
  [/audio/, 'audio'],
  [/x-msdownload/, 'exe'],
];

interface FileEntry {
  type?: string;
  name?: string;
  size?: number | string;
  lastUpdate?: unknown;
}

/** The entry with the kind of its icon in `type1`, judged by the media type in `mimeField`. */
export function classifyFileType<Entry extends FileEntry>(file: Entry, mimeField: keyof Entry, mode?: 'upload') {
  const dates = mode ? {} : { lastUpdate1: file.lastUpdate };
  if (file.type === 'directory') return { ...file, ...dates, type1: 'folder', size: 111 };
  const mediaType = String(file[mimeField] ?? '');
  const isPhotoshop = mediaType === 'application/octet-stream' && file.name?.split('.').at(-1) === 'psd';
  const type1 = MEDIA_TYPES.find(([part]) => part.test(mediaType))?.[1] ?? (isPhotoshop ? 'psd' : 'unknown');
  return { ...file, ...dates, type1 };
}

/** Which picture a file of the drive gets, in its list and on its way: by its media type, or by its name where that says nothing. */
export function drivePicture(name: string, format?: string) {
  const { type1 } = classifyFileType({ name, format }, 'format');
  return type1 === 'unknown' ? getFileCategory(name) : type1;
}

/** Order of cloud-drive entries: folders stay on top in both directions. */
export const fileComparator =
  <Entry extends FileEntry>(field: keyof Entry, isAscending = true) =>
  (a: Entry, b: Entry) => {
    if (a.type !== b.type && (a.type === 'directory' || b.type === 'directory')) return a.type === 'directory' ? -1 : 1;
    const direction = isAscending ? 1 : -1;
    if (field === 'name') return direction * compareNames(String(a.name), String(b.name));
    const [left, right] = field === 'size' ? [Number(a.size), Number(b.size)] : [a[field], b[field]];
    return direction * (Number(left > right) - Number(left < right));
  };

export const filterImageMessages = (messages: readonly (Message | null | undefined)[] = []) =>
  messages.filter((message): message is Message<'media/image'> => message?.type === 'media/image');

const UNITS = ['B', 'K', 'M', 'G'];

/** "1.50K" */
export function transferFileSize(bytes: number | string | undefined) {
  let size = Number(bytes);
  let unit = 0;
  while (size > 1024 && unit < UNITS.length - 1) {
    size /= 1024;
    unit++;
  }
  return Number.isNaN(size) ? 'NaN' : size.toFixed(2) + UNITS[unit];
}

const widthOf = (character: string) => (character.charCodeAt(0) > 255 ? 2 : 1);

/** A long name loses its middle; Chinese characters count twice. */
export function getFileShowName(name: string | undefined, width = 20) {
  if (!name) return null;
  const characters = [...shownName(name)];
  const total = (part: string[]) => part.reduce((sum, character) => sum + widthOf(character), 0);
  if (total(characters) <= width) return characters.join('');
  const point = characters.lastIndexOf('.');
  const tail = characters.slice(point < 0 ? -4 : Math.max(point - 1, 0));
  let room = width - total(tail) - 3;
  let head = '';
  for (const character of characters) {
    if (room <= 0) break;
    head += character;
    room -= widthOf(character);
  }
  return `${head}...${tail.join('')}`;
}

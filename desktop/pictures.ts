/** A page stands still while it draws a picture. The largest photos of phones, with 200 million pixels, take a second. */
const LONGEST_MS = 1250;
/** How many pixels are drawn in a millisecond. */
const SPEED = 40_000;
/** Those of a JPEG are drawn this many times as fast. */
const JPEG_SPEED = 5;
/** Each scan of a JPEG goes through the whole picture again. All but the first are this many times as fast. */
const SCAN_SPEED = 12;
const MOST_SCANS = 1000;

const startsWith = (bytes: Buffer, text: string, at = 0) => bytes.toString('latin1', at, at + text.length) === text;

/** The size that counts is that of the picture or of its first frame, whichever is larger. */
function pixelsOfGif(bytes: Buffer) {
  const colours = (flags: number) => (flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0);
  const byte = (at: number) => bytes[at] ?? 0;
  let at = 13 + colours(byte(10));
  while (byte(at) === 0x21) for (at += 2; byte(at++); ) at += byte(at - 1);
  const [width, height] = at + 9 < bytes.length ? [bytes.readUInt16LE(at + 5), bytes.readUInt16LE(at + 7)] : [0, 0];
  return Math.max(bytes.readUInt16LE(6), width) * Math.max(bytes.readUInt16LE(8), height);
}

const [SCAN, START, END, PROGRESSIVE] = [0xda, 0xd8, 0xd9, 0xc2];
const FRAMES = [0xc0, 0xc1, 0xc2, 0xc3, 0xc5, 0xc6, 0xc7, 0xc9, 0xca, 0xcb, 0xcd, 0xce, 0xcf];
/** As many pixels of another picture as take the same time. */
function pixelsOfJpeg(bytes: Buffer) {
  let [frame, pixels, components, scans] = [0, 0, 0, 0];
  for (let at = 2; at < bytes.length; at++) {
    const mark = bytes[at + 1] ?? 0;
    const isMark = bytes[at] === 0xff && mark > 0x01 && mark < 0xff && (mark < 0xd0 || mark > 0xd7);
    if (!isMark || mark === START) continue;
    if (mark === END) break;
    if (!frame && FRAMES.includes(mark)) {
      [frame, components] = [mark, bytes.readUInt8(at + 9)];
      pixels = bytes.readUInt16BE(at + 5) * bytes.readUInt16BE(at + 7);
    }
    if (mark === SCAN && ++scans > MOST_SCANS) return Number.POSITIVE_INFINITY;
    // Nothing more is read when the first one has everything. Cameras put a film behind it.
    if (mark === SCAN && frame < PROGRESSIVE && bytes.readUInt8(at + 4) === components) break;
    at += 1 + bytes.readUInt16BE(at + 2);
  }
  return scans ? (pixels * (1 + (scans - 1) / SCAN_SPEED)) / JPEG_SPEED : Number.POSITIVE_INFINITY;
}

/** Each kind of picture that the browser draws pixel by pixel, by its first bytes, and how many there are. */
const KINDS: [sign: string, at: number, pixels: (bytes: Buffer) => number][] = [
  ['\xff\xd8\xff', 0, pixelsOfJpeg],
  ['\0\0\x01\0', 0, () => 0], // icons are small
  ['\x89PNG', 0, bytes => bytes.readUInt32BE(16) * bytes.readUInt32BE(20)],
  ['GIF8', 0, pixelsOfGif],
  ['BM', 0, bytes => Math.abs(bytes.readInt32LE(18) * bytes.readInt32LE(22))],
  ['WEBPVP8X', 8, bytes => (bytes.readUIntLE(24, 3) + 1) * (bytes.readUIntLE(27, 3) + 1)],
  ['WEBPVP8 ', 8, bytes => (bytes.readUInt16LE(26) & 0x3fff) * (bytes.readUInt16LE(28) & 0x3fff)],
  ['WEBPVP8L', 8, bytes => ((bytes.readUInt32LE(21) & 0x3fff) + 1) * (((bytes.readUInt32LE(21) >>> 14) & 0x3fff) + 1)],
];

/**
 * How long a page would stand still for a picture that others have sent; infinite for one that isn't drawn. A drawing of
 * 1 KB, or a picture of 40 bytes that calls itself large, would take gigabytes.
 */
export function drawingMs(bytes: Buffer | string = '') {
  if (typeof bytes === 'string') return Number.POSITIVE_INFINITY;
  const kind = KINDS.find(([sign, at]) => startsWith(bytes, sign, at));
  try {
    const timeMs = (kind?.[2](bytes) ?? Number.POSITIVE_INFINITY) / SPEED;
    return timeMs <= LONGEST_MS ? timeMs : Number.POSITIVE_INFINITY;
  } catch {
    return Number.POSITIVE_INFINITY; // the file ends before its size
  }
}

export const isSafeToDraw = (bytes?: Buffer | string) => drawingMs(bytes) <= LONGEST_MS;

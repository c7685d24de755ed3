const MOST_PIXELS = 50_000_000;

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

/** Each kind of picture that the browser draws pixel by pixel, by its first bytes, and how many there are. */
const KINDS: [sign: string, at: number, pixels: (bytes: Buffer) => number][] = [
  ['\xff\xd8\xff', 0, () => 0], // the browser reads large ones in a smaller size
  ['\0\0\x01\0', 0, () => 0], // icons are small
  ['\x89PNG', 0, bytes => bytes.readUInt32BE(16) * bytes.readUInt32BE(20)],
  ['GIF8', 0, pixelsOfGif],
  ['BM', 0, bytes => Math.abs(bytes.readInt32LE(18) * bytes.readInt32LE(22))],
  ['WEBPVP8X', 8, bytes => (bytes.readUIntLE(24, 3) + 1) * (bytes.readUIntLE(27, 3) + 1)],
  ['WEBPVP8 ', 8, bytes => (bytes.readUInt16LE(26) & 0x3fff) * (bytes.readUInt16LE(28) & 0x3fff)],
  ['WEBPVP8L', 8, bytes => ((bytes.readUInt32LE(21) & 0x3fff) + 1) * (((bytes.readUInt32LE(21) >>> 14) & 0x3fff) + 1)],
];

/**
 * Whether a picture that others have sent can be drawn: a drawing of 1 KB, or a picture of 40 bytes that calls itself
 * large, takes gigabytes.
 */
export function isSafeToDraw(bytes: Buffer) {
  const kind = KINDS.find(([sign, at]) => startsWith(bytes, sign, at));
  try {
    return kind !== undefined && kind[2](bytes) <= MOST_PIXELS;
  } catch {
    return false; // the file ends before its size
  }
}

/*
 * Draws PNG pictures in memory from functions that return a colour for a point. Portraits and
 * landscapes take their palette from a hash of the name, so the same name and size give the same
 * picture. Their functions get coordinates from 0 up to 1, with y growing downwards, and `drawPng`
 * turns the results into rows, compresses them and wraps them in chunks.
 */
import { createHash } from 'node:crypto';
import { crc32, deflateSync } from 'node:zlib';

type Color = [red: number, green: number, blue: number];

/**
 * The length counts the data alone, while the checksum covers the name as well.
 */
function pngChunk(name: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(name), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}

const PNG_END = pngChunk('IEND', Buffer.alloc(0));

function drawPng(width: number, height: number, colorAt: (x: number, y: number) => Color) {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8); // eight bits for each of red, green and blue
  const row = width * 3 + 1; // each row begins with the number of its filter, 0
  const pixels = Buffer.alloc(row * height);
  // Large pictures have larger dots, because they would take seconds otherwise.
  const grain = Math.ceil(Math.sqrt((width * height) / 1_000_000));
  for (let y = 0; y < height; y++) {
    const start = y * row;
    // Rows between two lines of dots are copies of the row above. At 4000 × 3000 the grain is 4,
    // so 750,000 colours are computed instead of 12 million.
    if (y % grain) pixels.copyWithin(start, start - row, start);
    else
      for (let x = 0; x < width; x += grain) {
        const color = colorAt(x / width, y / height);
        // The limit keeps the last dot of a row from running into the next row.
        for (let place = x; place < Math.min(x + grain, width); place++) pixels.set(color, start + 1 + place * 3);
      }
  }
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    pngChunk('IHDR', header),
    pngChunk('IDAT', deflateSync(pixels, { level: 1 })),
    PNG_END,
  ]);
}

/** Makes a picture's file larger by a chunk that programs ignore. */
export function padPng(png: Buffer, size: number) {
  // The new chunk's frame is as long as the empty end chunk, 12 bytes, so the result has exactly
  // the wanted size: from 1000 to 1500 bytes, 488 are filled in. If fewer than 12 are missing, the
  // picture stays as it is.
  const missing = size - png.length - PNG_END.length;
  return missing < 0
    ? png
    : Buffer.concat([png.subarray(0, -PNG_END.length), pngChunk('fiLl', Buffer.alloc(missing)), PNG_END]);
}

/** Muted colours that depend on the name. */
function colorsOf(name: string): Color[] {
  const bytes = createHash('md5').update(name).digest();
  // Each part lies between 90 and 209, which avoids very dark and very bright colours.
  return [0, 3, 6].map(start => [0, 1, 2].map(part => 90 + (bytes[start + part] % 120)) as Color);
}
const mix = (from: Color, to: Color, share: number) =>
  from.map((part, index) => Math.round(part + (to[index] - part) * share)) as Color;

/** Head and shoulders. */
export function drawPortrait(name: string, size = 96) {
  const [wall, coat, tint] = colorsOf(name);
  const hair = mix(tint, [30, 25, 30], 0.75);
  const skin: Color = [236, 200, 172];
  return drawPng(size, size, (x, y) => {
    const fromHead = Math.hypot(x - 0.5, (y - 0.42) * 0.85);
    // The head is tested before the coat, so it covers the shoulders where they overlap.
    if (fromHead < 0.19) return y < 0.33 ? hair : skin;
    if (Math.hypot((x - 0.5) * 0.8, y - 1.05) < 0.38) return coat;
    return mix(wall, [255, 255, 255], 0.35 - y * 0.3);
  });
}

/** Hills under a sky. */
export function drawLandscape(name: string, width: number, height: number) {
  const [sky, near, far] = colorsOf(name);
  const white: Color = [255, 255, 255];
  return drawPng(width, height, (x, y) => {
    // Scaling x by the aspect ratio keeps the sun round in wide pictures.
    if (Math.hypot(((x - 0.75) * width) / height, y - 0.25) < 0.08) return [255, 240, 200];
    // The near hills come first, so they hide the far ones.
    if (y > 0.75 + Math.sin(x * 5 + near[0]) * 0.08) return near;
    if (y > 0.6 + Math.sin(x * 9 + far[0]) * 0.1) return mix(far, white, 0.25);
    return mix(sky, white, y);
  });
}

import { createHash } from 'node:crypto';
import { crc32, deflateSync } from 'node:zlib';

type Color = [red: number, green: number, blue: number];

function pngChunk(name: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(name), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}

function drawPng(width: number, height: number, colorAt: (x: number, y: number) => Color) {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8); // eight bits for each of red, green and blue
  const pixels = Buffer.alloc((width * 3 + 1) * height);
  let place = 0;
  for (let y = 0; y < height; y++) {
    place++; // each line begins with its filter, 0
    for (let x = 0; x < width; x++) for (const part of colorAt(x / width, y / height)) pixels[place++] = part;
  }
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    pngChunk('IHDR', header),
    pngChunk('IDAT', deflateSync(pixels, { level: 1 })),
    pngChunk('IEND', Buffer.alloc(0)),
  ]);
}

/** Calm colours of its own for every name. */
function colorsOf(name: string): Color[] {
  const bytes = createHash('md5').update(name).digest();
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
    if (Math.hypot(((x - 0.75) * width) / height, y - 0.25) < 0.08) return [255, 240, 200];
    if (y > 0.75 + Math.sin(x * 5 + near[0]) * 0.08) return near;
    if (y > 0.6 + Math.sin(x * 9 + far[0]) * 0.1) return mix(far, white, 0.25);
    return mix(sky, white, y);
  });
}

/** A quiet tone of some seconds. */
function makeSound(seconds: number) {
  const rate = 8000;
  const samples = Buffer.alloc(Math.round(seconds * rate));
  for (let index = 0; index < samples.length; index++)
    samples[index] =
      128 + Math.round(20 * Math.sin((index / rate) * 2 * Math.PI * (330 + 40 * Math.floor(index / 2000))));
  const header = Buffer.alloc(44);
  header.write('RIFF');
  header.writeUInt32LE(36 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20); // plain samples
  header.writeUInt16LE(1, 22); // one channel
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34); // bits a sample
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}

/**
 * The bytes behind a path of the history: "/2026-12/view 960x640.png|20480". All comes from the path: the kind and
 * the measures from the name, the length from the digits at the end.
 */
export function makeFile(path: string) {
  const [, name, digits] = /([^/]*?)(?:\|(\d+))?$/.exec(path) ?? [];
  const [, width, height] = /(\d+)x(\d+)/.exec(name) ?? [];
  const [, seconds] = /(\d+)s\./.exec(name) ?? [];
  let [type, content] = ['application/octet-stream', Buffer.from(`${name}\n`)];
  if (/\.png$/.test(name)) [type, content] = ['image/png', drawLandscape(name, Number(width), Number(height))];
  if (/\.wav$/.test(name)) [type, content] = ['audio/wav', makeSound(Number(seconds))];
  const length = Math.max(content.length, Number(digits ?? 0));
  return { type, content: Buffer.concat([content, Buffer.alloc(length - content.length, ' ')]) };
}

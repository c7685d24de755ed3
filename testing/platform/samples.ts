import { readdirSync, readFileSync, statSync } from 'node:fs';
import { drawLandscape, padPng } from './pictures';

const WORD = 'application/vnd.openxmlformats-officedocument';
/** By extension: the media type, and the kind of file that clients write into a message. */
const KINDS: Record<string, [type: string, category: string]> = {
  txt: ['text/plain', 'Plain Text'],
  log: ['text/plain', 'Plain Text'],
  html: ['text/html', 'Unknown'],
  js: ['text/javascript', 'Unknown'],
  png: ['image/png', 'Photos'],
  jpg: ['image/jpeg', 'Photos'],
  gif: ['image/gif', 'Photos'],
  webp: ['image/webp', 'Unknown'],
  pdf: ['application/pdf', 'PDF'],
  docx: [`${WORD}.wordprocessingml.document`, 'Microsoft Word'],
  xlsx: [`${WORD}.spreadsheetml.sheet`, 'Microsoft Excel'],
  pptx: [`${WORD}.presentationml.presentation`, 'Microsoft PPT'],
  zip: ['application/zip', 'Archived'],
  '7z': ['application/x-7z-compressed', 'Unknown'],
  wav: ['audio/wav', 'Unknown'],
  mp3: ['audio/mpeg', 'Unknown'],
  mp4: ['video/mp4', 'Unknown'],
  webm: ['video/webm', 'Unknown'],
};
const extensionOf = (name: string) => /[^.]*$/.exec(name)?.[0].toLowerCase() ?? '';
export function kindOf(name: string) {
  const [type, category] = KINDS[extensionOf(name)] ?? ['application/octet-stream', 'Unknown'];
  return { type, category };
}

/** Real files with their sizes. The path works because programs are started in the repository's folder. */
const FOLDER = 'testing/platform/samples';
const SAMPLES = new Map(readdirSync(FOLDER).map(name => [name, statSync(`${FOLDER}/${name}`).size]));
const storedSample = (name: string) => `${/upright/.test(name) ? 'upright' : 'sample'}.${extensionOf(name)}`;

/** A quiet tone of this length. */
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
  header.writeUInt16LE(1, 20); // uncompressed
  header.writeUInt16LE(1, 22); // one channel
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34); // bits per sample
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}

const secondsOf = (name: string) => Number(/(\d+)s\./.exec(name)?.[1] ?? 0);

/** The size of a sample file. Pictures and texts have the wanted size, all others their own. */
export function sampleSize(name: string, wanted: number) {
  if (secondsOf(name)) return Math.round(secondsOf(name) * 8000) + 44;
  return SAMPLES.get(storedSample(name)) ?? wanted;
}

/**
 * Generates the bytes of a file by its name: "view 960x640.png" is a picture of this size, "note 12s.wav" a sound.
 * Files for which there is no sample are texts.
 */
export function* makeSample(name: string, size: number) {
  const [, width, height] = /(\d+)x(\d+)/.exec(name) ?? [];
  if (SAMPLES.has(storedSample(name))) yield readFileSync(`${FOLDER}/${storedSample(name)}`);
  else if (secondsOf(name)) yield makeSound(secondsOf(name));
  else if (width) yield padPng(drawLandscape(name, Number(width), Number(height)), size);
  else {
    const block = Buffer.from(`${name}: a line of practice text\n`.repeat(4000));
    for (let left = size; left > 0; left -= block.length) yield block.subarray(0, left);
  }
}

import { expect, test } from 'vitest';
import { isSafeToDraw } from './pictures';

/** A grey JPEG; its first part holds what looks like a scan. */
const jpeg = (frame: 'c0' | 'c2', width: number, height: number, scans = 1) => {
  const size = [height, width].map(length => length.toString(16).padStart(4, '0')).join('');
  return `ffd8ffe00004ffdaff${frame}000b08${size}01011100${'ffda000801010000003f00ff00'.repeat(scans)}ffd9`;
};

// The first bytes of pictures of 30 × 20 pixels, and of others that call themselves as large as they can.
test.each<[string, string, boolean]>([
  ['PNG', '89504e470d0a1a0a0000000d494844520000001e0000001408060000009aab8dc4', true],
  ['a large PNG', '89504e470d0a1a0a0000000d494844520000ffff0000ffff08060000009aab8dc4', false],
  ['JPEG', jpeg('c0', 30, 20), true],
  ['the largest photo', jpeg('c0', 16320, 12240), true],
  ['a photo with a film behind it', jpeg('c0', 12000, 9000) + 'ffda0002'.repeat(100), true],
  ['a larger JPEG', jpeg('c0', 16000, 16000), false],
  ['a JPEG that becomes clear step by step', jpeg('c2', 12000, 9000, 10), true],
  ['one that does so for ever', jpeg('c2', 12000, 9000, 100), false],
  ['a small one that does', jpeg('c2', 30, 20, 2000), false],
  ['half a JPEG', jpeg('c0', 30, 20).slice(0, 40), false],
  ['GIF', '4749463839611e001400f00000ff000000000021f90400000000002c000000001e001400000217', true],
  ['a GIF with a large frame', '4749463839611e001400f00000ff000000000021f90400000000002c00000000ffffffff000217', false],
  ['a large GIF', '474946383961ffffffff0000002c00000000010001000002', false],
  ['WebP', '524946460c02000057454250565038580a000000300000001d000013000049434350c8', true],
  ['a large WebP', '524946460c02000057454250565038580a00000030000000ffff00ffff0049434350c8', false],
  ['a WebP without losses', '524946461c000000574542505650384c0f0000002f1dc004000710fd8ffe0722a2ff0100', true],
  ['a large one of these', '524946461c000000574542505650384c0f0000002fffffff0f0710fd8ffe0722a2ff0100', false],
  ['a large BMP', '424d000000000000000036000000280000000000010000000100010018', false],
  ['a drawing', Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>').toString('hex'), false],
  ['half a PNG', '89504e470d0a', false],
  ['nothing', '', false],
])('%s is drawn: %s', (_, bytes, isDrawn) => expect(isSafeToDraw(Buffer.from(bytes, 'hex'))).toBe(isDrawn));

import { expect, test } from 'vitest';
import { drawable, readable } from './addresses';

const onDisk = (path: string) => `/.file/${encodeURIComponent(path)}`;

test.each([
  ['file:////home/ann/a #1%20?.png', onDisk('/home/ann/a #1%20?.png')],
  ['file:///home/ann/a.png', onDisk('/home/ann/a.png')],
  ['file:///C:\\Users\\ann\\a.png', onDisk('C:\\Users\\ann\\a.png')],
  ['data:image/png;base64,AA==', 'data:image/png;base64,AA=='],
  ['https://a.test/a.png', 'https://a.test/a.png'],
])('%s is drawn from %s', (stored, address) => expect(drawable(stored)).toBe(address));

test('pictures of servers are read through our own origin', () =>
  expect(readable('https://a.test/a.png?b=1')).toBe('/.media/https%3A%2F%2Fa.test%2Fa.png%3Fb%3D1'));

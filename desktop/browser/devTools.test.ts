import { PassThrough } from 'node:stream';
import { expect, test, vi } from 'vitest';
import { DevTools } from './devTools';

test('a message that fails costs itself alone', () => {
  const [input, failed, heard] = [new PassThrough(), vi.fn(), vi.fn()];
  const { browser } = new DevTools(new PassThrough(), input, failed);
  browser.on('Inspector.detached', heard);
  heard.mockImplementationOnce(() => {
    throw new Error('no handler');
  });
  const message = JSON.stringify({ method: 'Inspector.detached', params: {} });
  input.emit('data', Buffer.from(`${message}\0{\0${message.slice(0, 5)}`));
  input.emit('data', Buffer.from(`${message.slice(5)}\0`));
  expect([heard.mock.calls.length, failed.mock.calls.length]).toEqual([2, 2]);
});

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

test('whoever waits for the answer of a page that goes away is told so', async () => {
  const input = new PassThrough();
  const asked = new DevTools(new PassThrough(), input, vi.fn()).session('page').send('Page.enable');
  input.write(`${JSON.stringify({ method: 'Target.detachedFromTarget', params: { sessionId: 'page' } })}\0`);
  await expect(asked).rejects.toThrow('the page has gone');
});

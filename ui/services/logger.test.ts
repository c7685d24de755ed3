import { expect, test, vi } from 'vitest';
import { logger } from './logger';

test('the log keeps secrets to itself', () => {
  const write = vi.spyOn(console, 'warn').mockReturnValue();
  logger.warn('reply', { user: 7, data: { access_token: 'abc', password: 'def' } }, 'Bearer xyz.1', [1]);
  expect(write.mock.calls).toEqual([
    ['reply {"user":7,"data":{"access_token":"***","password":"***"}} Bearer *** [1]'],
  ]);
  write.mockRestore();
});

import { expect, test } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { database } from './database';

test.each([
  ['a row', [{ id: '7' }], [{ id: '7' }]],
  ['an empty answer', undefined, undefined],
  ['a failure', { errCode: -1, error: 'disk full' }, 'findContactsByIds: disk full'],
  ['an unknown method', { errCode: 404, error: 'there is no such method' }, 'there is no such method'],
])('a query answers what was found, and rejects what failed: %s', async (_what, reply, expected) => {
  memoryPage.answer('dbQuery', () => reply);
  const answer = database.query('findContactsByIds', { uids: ['7'] });
  if (typeof expected === 'string') await expect(answer).rejects.toThrow(expected);
  else expect(await answer).toEqual(expected);
  expect(memoryPage.sent.at(-1)?.data).toEqual({ method: 'findContactsByIds', data: { uids: ['7'] } });
});

test('a change that failed is never taken for one that was made', async () => {
  memoryPage.answer('dbExecute', () => ({ errCode: 0, data: { tabs: [] } }));
  expect(await database.execute('findMainTabMenus')).toEqual({ tabs: [] });
  memoryPage.answer('dbExecute', () => ({ errCode: -1, error: 'not open' }));
  await expect(database.execute('deleteMessage', { msgId: 'm' })).rejects.toThrow('deleteMessage: not open');
});

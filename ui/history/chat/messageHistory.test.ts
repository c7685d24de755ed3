import { expect, test, vi } from 'vitest';
import { memoryPage } from '../../../desktop/page/memory.fixture';
import type { Message, SocketRequest } from '../../../shared/records';
import { setSession } from '../../services/session';
import { MessageHistory } from './messageHistory';

const stored = Array.from({ length: 45 }, (_, n) => ({
  ...{ id: `m${n}`, type: n % 2 ? 'text/plain' : 'file/regular-file', channel: 'c', content: {}, creationDate: n },
  ...{ from: { user: '1' }, sendState: n === 25 ? 'msg_error' : 'msg_successful' },
})) as Message[];

/** Answers the newest messages before the cursor, like the database. */
function find({ limit, cursor, type }: { limit: number; cursor?: string; type?: string }) {
  const end = cursor ? stored.findIndex(({ id }) => id === cursor) : stored.length;
  return stored
    .slice(0, end)
    .filter(message => !type || message.type === type)
    .slice(-limit);
}
type Request = { method: string; data: Parameters<typeof find>[0] };

setSession({ profile: { id: 1 } });

async function readAll(history: MessageHistory) {
  while (!history.shown.get().isWhole) await history.loadOlder();
  return history.shown
    .get()
    .pages.flat()
    .map(({ creationDate }) => creationDate);
}

test('goes back to the first message, over pages of any kind', async () => {
  const asked: unknown[] = [];
  memoryPage.answer('queryChat', request => {
    asked.push((request as SocketRequest).action.query?.before);
    return { action: { status: 200 }, body: {} };
  });
  memoryPage.answer('dbQuery', request => {
    const { method, data } = request as Request;
    return method === 'findChannelMsgs' ? find(data) : { msgs: find(data) };
  });
  const all = [...stored.keys()];
  expect(await readAll(new MessageHistory('c'))).toEqual(all.filter(n => n !== 25)); // one message was never sent
  expect(asked).toEqual([undefined, 'm26', 'm5']); // so the server doesn't know it either
  const files = all.filter(n => n % 2 === 0 && n !== 25);
  expect(await readAll(new MessageHistory('c', 'file/regular-file'))).toEqual(files);
});

test('what is stored is shown while the server is slow, and stays in its place when that has more, at a second try too', async () => {
  let answer = (_: object) => {};
  let held: typeof stored | null;
  memoryPage.answer('queryChat', () => new Promise(resolve => (answer = resolve)));
  memoryPage.answer('dbQuery', () => held);
  const history = new MessageHistory('c');
  const shown = () => {
    const { state, pages } = history.shown.get();
    return { state, pages: pages.map(page => `${page[0].id} – ${page.at(-1)?.id}`) };
  };
  const load = async (found: typeof held) => {
    held = stored.slice(-10);
    const loading = history.loadOlder();
    await vi.waitFor(() => expect(shown()).toEqual({ state: 'start', pages: ['m35 – m44'] }));
    held = found;
    answer({ action: { status: 200 }, body: {} });
    await loading;
  };
  await load(null); // the database has failed
  await load(stored.slice(-18));
  expect(shown()).toEqual({ state: 'success', pages: ['m27 – m34', 'm35 – m44'] });
});

test('a page that failed is read again, and one under way isn’t asked for twice', async () => {
  const answers = [{ msgs: stored.slice(-2) }, null, { msgs: stored.slice(0, 2) }];
  const ask = vi.fn(() => answers.shift());
  memoryPage.answer('dbQuery', ask);
  const history = new MessageHistory('c', undefined, 'a word');
  await Promise.all([history.loadOlder(), history.loadOlder()]);
  expect(ask).toHaveBeenCalledTimes(1);
  await history.loadOlder();
  expect(history.shown.get()).toMatchObject({ state: 'error', pages: [{ length: 2 }] });
  await history.loadOlder();
  expect(history.shown.get()).toMatchObject({ state: 'success', pages: [{ length: 2 }, { length: 2 }] });
});

import { expect, test } from 'vitest';
import { toMessage } from '../../shared/records';
import { plausible } from './plausible';

const said = { id: 'm', type: 'text/plain', channel: 'c', creationDate: 1, from: { user: 8 }, content: { text: 'hi' } };
const nested = JSON.parse('['.repeat(5000) + ']'.repeat(5000)) as unknown;
const oversized = { id: 'm', type: 'text/oversized', content: {} };
const system = (text: string) => ({ type: 'text/system', content: { text } });

test.each<[string, object, object]>([
  ['nested so deep that nobody can walk through it', { content: { text: 'hi', nested } }, oversized],
  ['nested so deep beside its content', { nested }, oversized],
  ['with a long field name', { content: { ['a'.repeat(3_000_000)]: 1 } }, oversized],
  ['with a long name of its sender', { from: { user: 8, userName: 'a'.repeat(3_000_000) } }, oversized],
  ['that says the group has ended', system('GROUP_CHAT_DISMISS'), { type: '', content: {} }],
  ['that says who has made the group', system('GROUP_CHAT_CREATE'), system('GROUP_CHAT_CREATE')],
  ['of an ordinary kind', {}, { type: 'text/plain', content: { text: 'hi' } }],
])('a message %s', (_, fields, whole) => {
  const { messages } = plausible({ messages: { c: [{ ...said, ...fields }] } }) as { messages: { c: unknown[] } };
  expect(toMessage(messages.c[0], 7)).toMatchObject(whole);
  expect(JSON.stringify(messages).length).toBeLessThan(1000);
});

test('a message that is dated ahead gets the time at which it came', () => {
  const { creationDate } = toMessage(plausible({ ...said, creationDate: '+275760-09-13T00:00:00Z' }), 7);
  expect(Math.abs(Date.now() - creationDate)).toBeLessThan(5000);
});

test('what else is nested too deep loses its depth', () => {
  expect(() => JSON.stringify(plausible({ context: nested }))).not.toThrow();
});

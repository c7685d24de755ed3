import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { once } from './once';

const lost = Object.assign(new Error('timeout'), { isUnanswered: true });
const refused = new Error('not allowed');
const fails = (error: Error) => () => Promise.reject(error);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  { what: 'an answer', act: async () => 'made', looks: [], outcome: 'made' },
  { what: 'a refusal', act: fails(refused), looks: [], outcome: refused },
  { what: 'no answer, though it counted', act: fails(lost), looks: ['there'], outcome: 'there' },
  { what: 'no answer, and a busy server', act: fails(lost), looks: [undefined, 'there'], outcome: 'there' },
  { what: 'no answer, and it didn’t count', act: fails(lost), looks: [undefined, undefined], outcome: lost },
  { what: 'no answer to the look either', act: fails(lost), looks: [refused], outcome: lost },
  { what: 'an earlier try that counted', act: fails(refused), triedAt: 0, looks: ['there'], outcome: 'there' },
  {
    what: 'an earlier try that didn’t count',
    act: async () => 'made',
    triedAt: 0,
    looks: [undefined],
    outcome: 'made',
  },
  {
    what: 'an earlier try that nobody knows of',
    act: async () => 'made',
    triedAt: 0,
    looks: [refused],
    outcome: refused,
  },
])('what must happen once: $what', async ({ act, triedAt, looks, outcome }) => {
  const look = vi.fn();
  for (const found of looks) look.mockImplementationOnce(found === refused ? fails(refused) : async () => found);
  const done = once<string, unknown>(act, look, triedAt).catch(error => error);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await done).toBe(outcome);
  expect(look).toHaveBeenCalledTimes(looks.length);
});

/*
 * Plays out how a request and the looks for its effect can interleave, with fake time and scripted
 * answers. Each row runs `once` with a name of its own, since what is still open is kept by name
 * between calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { once } from './once';

const lost = Object.assign(new Error('timeout'), { isUnanswered: true });
const refused = new Error('not allowed');
const silence = new Promise(() => {});
/**
 * Answers at 4500 ms: after the first look at 4000, before the second, which would come at 12000.
 */
const late = () => new Promise(resolve => setTimeout(resolve, 4500, made));
const there = 'there';
const made = 'made';
/** One answer after the other; errors are thrown. */
function answers(...all: unknown[]) {
  const answer = vi.fn();
  for (const one of all)
    answer.mockImplementationOnce(async () => {
      if (one instanceof Error) throw one;
      return one === late ? late() : one;
    });
  return answer;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// `acts` and `looks` list every call that may happen, `outcomes` what each try gives. In "may have
// counted" the failed look leaves the matter open, so the second try finds `there` without acting
// again.
test.each([
  { what: 'is answered', acts: [made], looks: [], outcomes: [made] },
  { what: 'is refused', acts: [refused, made], looks: [], outcomes: [refused, made] },
  { what: 'counts without an answer', acts: [lost, made], looks: [there], outcomes: [there, made] },
  { what: 'counts before its answer comes', acts: [silence], looks: [there], outcomes: [there] },
  { what: 'counts long before its answer comes', acts: [silence], looks: [undefined, there], outcomes: [there] },
  { what: 'is answered slowly', acts: [late], looks: [undefined], outcomes: [made] },
  { what: 'is answered slowly by a server that can’t be asked', acts: [late], looks: [refused], outcomes: [made] },
  { what: 'counts late', acts: [lost], looks: [undefined, there], outcomes: [there] },
  { what: 'doesn’t count', acts: [lost, made], looks: [false, false, false], outcomes: [lost, made] },
  { what: 'may have counted', acts: [lost], looks: [refused, there], outcomes: [lost, there] },
  { what: 'may still have counted', acts: [lost], looks: [refused, refused, there], outcomes: [lost, refused, there] },
])('what $what is done once, however often it is tried', async ({ what, acts, looks, outcomes }) => {
  const [act, look] = [answers(...acts), answers(...looks)];
  for (const outcome of outcomes) {
    // Both callers ask at the same moment and must share one piece of work.
    const impatient = [1, 2].map(() => once(what, act, look).catch(error => error));
    // Long enough for the looks at 4 and 12 seconds, and for the repeated look 5 seconds after a
    // loss.
    await vi.advanceTimersByTimeAsync(15_000);
    expect(await Promise.all(impatient)).toEqual([outcome, outcome]);
  }
  expect([act, look].map(({ mock }) => mock.calls.length)).toEqual([acts.length, looks.length]);
});

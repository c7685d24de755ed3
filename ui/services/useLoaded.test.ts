/*
 * Drives the loading hook through the life of one component: a question that is answered, two
 * asked in quick succession, one that fails and is retried, and an empty one. `ask` keeps the
 * function that settles each question's promise, so the test decides when and in which order the
 * answers arrive.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useLoading } from './useLoaded';

test('the last answer stays until the next one is there, and an answer to an older question changes nothing', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const questions: Record<string, (answer: string | Promise<string>) => void> = {};
  const ask = (question: string) => new Promise<string>(answer => (questions[question] = answer));
  const { result, rerender } = renderHook(
    ({ question }) => useLoading(() => (question ? ask(question) : undefined), [question]),
    { initialProps: { question: 'a' } },
  );
  const answer = (question: string) => act(async () => questions[question]?.(`${question}!`));
  const seen = () => [result.current.state, result.current.loaded];
  expect(seen()).toEqual(['start', undefined]);
  await answer('a');
  expect(seen()).toEqual(['success', 'a!']);

  rerender({ question: 'b' });
  rerender({ question: 'c' });
  // Asking "c" aborted the signal of "b", so this answer is dropped and "a!" stays.
  await answer('b');
  expect(seen()).toEqual(['start', 'a!']);
  await answer('c');
  expect(seen()).toEqual(['success', 'c!']);

  rerender({ question: 'd' });
  await act(async () => questions.d?.(Promise.reject(new Error('no answer'))));
  expect(seen()).toEqual(['error', undefined]);
  expect(log).toHaveBeenCalledOnce();
  // Retrying calls `ask('d')` again, which replaces the used settling function with a new one.
  act(result.current.retry);
  expect(seen()).toEqual(['start', undefined]);
  await answer('d');
  expect(seen()).toEqual(['success', 'd!']);
  rerender({ question: '' });
  expect(seen()).toEqual(['start', undefined]);
});

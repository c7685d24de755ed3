import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useLoaded } from './useLoaded';

afterEach(cleanup);

test('the last answer stays until the next one is there, and an answer to an older question changes nothing', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const questions: Record<string, (answer: string | Promise<string>) => void> = {};
  const ask = (question: string) => new Promise<string>(answer => (questions[question] = answer));
  const { result, rerender } = renderHook(
    ({ question }) => useLoaded(() => (question ? ask(question) : undefined), [question]),
    { initialProps: { question: 'a' } },
  );
  const answer = (question: string) => act(async () => questions[question]?.(`${question}!`));
  expect(result.current).toBeUndefined();
  await answer('a');
  expect(result.current).toBe('a!');

  rerender({ question: 'b' });
  rerender({ question: 'c' });
  await answer('b');
  expect(result.current).toBe('a!');
  await answer('c');
  expect(result.current).toBe('c!');

  rerender({ question: 'd' });
  await act(async () => questions.d?.(Promise.reject(new Error('no answer'))));
  expect(result.current).toBe('c!');
  expect(log).toHaveBeenCalledOnce();
  rerender({ question: '' });
  expect(result.current).toBeUndefined();
});

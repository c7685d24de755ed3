import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useDayAndClock } from './today';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('at midnight a time gets its date, also when the machine has slept until the morning', () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 4, 23, 59) });
  const { result } = renderHook(() => useDayAndClock(new Date(2027, 0, 4, 10, 35).getTime()));
  expect(result.current).toBe('10:35');
  vi.setSystemTime(new Date(2027, 0, 5, 8));
  act(() => void vi.advanceTimersByTime(60_000));
  expect(result.current).toBe('2027/1/4 10:35');
});

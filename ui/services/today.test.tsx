import { act, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useDayAndClock } from './today';

afterEach(() => void vi.useRealTimers());

const Time = ({ time }: { time: number }) => useDayAndClock(time);

test('yesterday’s times get their date, also where the machine has slept over midnight or its clock was set', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 0, 2, 17, 30) });
  const { container } = render(<Time time={Date.now()} />);
  expect(container.textContent).toBe('17:30');
  vi.setSystemTime(new Date(2026, 0, 3, 8));
  act(() => void dispatchEvent(new Event('focus')));
  expect(container.textContent).toContain('2026/1/2 17:30');
});
